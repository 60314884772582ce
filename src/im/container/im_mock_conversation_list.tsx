/*
 * Lists the conversations the messenger returns, each with a tap to open it and one to delete it.
 * Both the first showing and a deletion go through the same load, which waits for a change if
 * there is one and then reads the whole list again. Rows are thus not removed locally but vanish
 * when a new answer lacks them.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { dark, white } from "@/common/constant/colors";
import { parseRecords } from "@/im/util/parse_records";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { Column, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { textOf } from "@/toolkit/text_of";

/** For testers: all that the messenger holds, as it holds it. */
export class IMMockConversationList extends State {
  private conversations: Conversation[] = [];

  protected override initState(): void {
    void this.load();
  }

  /** What the host refuses leaves the list as it is. */
  private async load(change?: Promise<unknown>): Promise<void> {
    try {
      // Must settle before the list is read, or the answer could still hold the deleted
      // conversation. Without a change this goes straight on; a rejected one skips the reading and
      // ends in the catch.
      await change;
      const answer = (await IMClient.getAllConversations()) ?? "";
      const found = parseRecords(answer, Conversation.fromJson);
      // Set after the parsing, so an answer that fails to parse does not cost the list on screen.
      this.setState(() => (this.conversations = found));
    } catch (error) {
      void Alog.error("IMMockConversationList", textOf(error));
    }
  }

  private remove({ conversationId = "" }: Conversation): void {
    // The deletion starts here, but its promise is awaited inside load, whose catch then logs a
    // refusal too.
    void this.load(IMClient.deleteConversation(conversationId));
  }

  private open(conversation: Conversation): void {
    const page = pages.IMMockConversation({ conversation });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="会话列表" />
        <ScrollView flex={1}>
          <ListRows
            items={this.conversations}
            keyOf={({ conversationId }, index) => conversationId ?? index}
            itemBuilder={this.buildRow}
          />
        </ScrollView>
      </Column>
    );
  }

  /**
   * An arrow function, since ListRows gets it as a bare value and the taps inside need this page
   * as their this.
   */
  private readonly buildRow = (conversation: Conversation): ReactNode => (
    <Row padding={20} gap={12}>
      <Tap flex={1} onTap={() => this.open(conversation)}>
        <Text size={14} color={dark}>
          {conversation.conversationId}
        </Text>
      </Tap>
      <Tap onTap={() => this.remove(conversation)}>
        <Text size={14} color={0xffff0000}>
          删除会话
        </Text>
      </Tap>
    </Row>
  );
}
