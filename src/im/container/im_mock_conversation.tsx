/*
 * Shows one conversation as bubbles above its raw JSON, with a field to write into it. The list of
 * messages has three sources: the first page asked for on opening, what the listener brings while
 * the page is up, and what the tester sends. The last two go in at the front, so the top bubble is
 * the latest to arrive.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZToast } from "@/common/component/toast";
import { dark, pale, white } from "@/common/constant/colors";
import { IMManager } from "@/im/manager/im_manager";
import { parseRecords } from "@/im/util/parse_records";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Message } from "@/packages/zr_im/model/im_message";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";

/** For testers: the messages of a conversation as the messenger has them. */
export class IMMockConversation extends State<{ conversation: Conversation }> {
  private messages: Message[] = [];
  private readonly field = new ViewKey<TextField>();

  private get conversationId(): string {
    return this.props.conversation.conversationId ?? "";
  }

  protected override initState(): void {
    void this.load();
    this.own(IMManager.instance.addMessageListener((messages) => this.receive(messages)));
  }

  private async load(): Promise<void> {
    const answer = await IMClient.getInitMessages(this.conversationId).catch(() => null);
    // A failed request leaves the list untouched instead of emptying it.
    if (answer === null) return;
    const page = parseRecords(answer, Message.fromJson);
    this.setState(() => (this.messages = page));
  }

  private receive(messages: readonly Message[]): void {
    // The listener also hears of other conversations, so these are sorted out by id. filter makes
    // a new array, which the reverse below can turn round without changing the one handed in.
    const own = messages.filter((each) => each.conversationId === this.conversationId);
    // The last of a batch ends up on top: [a, b] arriving before [c] gives [b, a, c].
    this.setState(() => (this.messages = [...own.reverse(), ...this.messages]));
  }

  private async send(): Promise<void> {
    const { state: field } = this.field;
    const text = field?.text;
    if (!field || !text) return;
    // Built by hand because the bubble appears before the messenger has answered: " hi " becomes
    // {"text":"hi"}.
    const content = JSON.stringify({ text: text.trim() });
    // The sender must be the user's own id, or buildBubble would put the bubble on the other side.
    const message = new Message({ sender: IMClient.userId, content });
    this.setState(() => (this.messages = [message, ...this.messages]));
    // The text was copied out above, so clearing the field does not touch what is sent.
    field.text = "";
    const sending = IMManager.instance.sendMessage(this.conversationId, { text });
    // A false answer and a rejection both end in the failure toast; the bubble stays either way.
    QZToast.showToast((await sending.catch(() => false)) ? "发送成功" : "发送失败");
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="会话" />
        <Row gap={12} padding={{ horizontal: 15, vertical: 8 }}>
          <Box flex={1} padding={8} radius={3} color={pale}>
            <TextField viewKey={this.field} label="内容" />
          </Box>
          <CustomizedButton width={72} height={36} title="发送" onTap={() => void this.send()} />
        </Row>
        <ScrollView flex={1} padding={15}>
          <Column gap={3}>{this.messages.map(buildBubble)}</Column>
        </ScrollView>
        <ScrollView height={200} margin={15}>
          <Text size={12} color={dark}>
            {JSON.stringify(this.props.conversation.toJson())}
          </Text>
        </ScrollView>
      </Column>
    );
  }
}

function buildBubble(message: Message, index: number): ReactNode {
  const isOwn = message.sender === IMClient.userId;
  return (
    <Box key={index} width="100%" align={isOwn ? "right" : "left"}>
      <Box padding={6} radius={6} color={isOwn ? 0xff4caf50 : 0xff2196f3}>
        <Text size={14} color={white}>
          {message.contentStr}
        </Text>
      </Box>
    </Box>
  );
}
