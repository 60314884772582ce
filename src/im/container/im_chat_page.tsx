import type { MouseEvent, ReactNode } from "react";
import { MessageType } from "@/channels/service/messages";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { getKeyboardDuration } from "@/common/component/keyboard_observer";
import { SafeState } from "@/common/component/safe_state";
import { dark, light, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { learnerStore } from "@/common/util/learner";
import { isInMessage, MessageCell } from "@/im/component/message_cell";
import { OnlineStatusWidget } from "@/im/component/online_status_widget";
import { SendMsgPanel } from "@/im/component/send_msg_panel";
import { chatLog, ChatManager } from "@/im/manager/chat_manager";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import type { ChatRow } from "@/im/model/chat_rows";
import type { FriendInfo } from "@/im/model/friend_info";
import { getConversationDraft, saveConversationDraft } from "@/im/util/chat_msg_utils";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { imServices } from "@/im/util/im_services";
import { getSenderIdFromConversationId, invitationOf } from "@/im/util/im_utils";
import { targetUserOf } from "@/im/util/target_user";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import type { Message } from "@/packages/zr_im/model/im_message";
import { css } from "@/toolkit/color";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { Derived, Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { textOf } from "@/toolkit/text_of";
import { Timer, wait } from "@/toolkit/timer";

interface IMChatPageProps {
  conversation: Conversation;
  /** Who has opened the chat. */
  enterFrom?: string | undefined;
}

const retryPause = 1000;
/** What has not come by then may never come. */
const longestLoad = 10_000;
const lowestRow = 44;
const signPause = 400;

/** A chat with a friend. Opened by `openChat`. */
export class IMChatPage extends SafeState<IMChatPageProps> {
  private chat!: ChatManager;
  private partnerId: string | undefined;
  private readonly list = new ViewKey<ScrollView>();
  private readonly panel = new ViewKey<SendMsgPanel>();
  private retry: Timer | undefined;
  /** How many are under way. */
  private loads = 0;
  /** Whether the messenger's first answer takes its time. */
  private readonly isSlow = new Live(false);
  /** Seen by who reaches the oldest messages before still older ones are there. */
  private readonly hasBusySign = new Live(false);
  private readonly store = learnerStore();
  /** What has been typed; unknown until the stored one is there. */
  private draft: string | undefined;
  private markReadOnLeave = true;
  private readonly counts = {
    sendTextCount: 0,
    sendVideoChatCardCount: 0,
    sendVideoChatButtonCount: 0,
  };

  private get conversationId(): string {
    return this.props.conversation.conversationId ?? "";
  }

  private get userInfo(): FriendInfo | undefined {
    return UserInfoManager.instance.userInfo(this.partnerId);
  }

  private get visit() {
    const { enterFrom = "message" } = this.props;
    return { enterFrom, userInfo: this.userInfo, ...this.counts };
  }

  protected override initState(): void {
    super.initState();
    this.chat = this.own(new ChatManager(this.conversationId, this.loadMessages));
    this.partnerId = getSenderIdFromConversationId(this.conversationId, this.chat.userId);
    const sign = this.own(Timer.once(signPause, () => (this.isSlow.value = true)));
    this.own(
      this.chat.rows.listen(() => {
        sign.cancel();
        this.isSlow.value = false;
        afterFrame(this.loadOlderIfNeeded);
      }),
    );
    void this.loadMessages();
    void this.loadUserInfo();
    void this.loadDraft();
    const isFriend = new Derived(() => FriendManager.instance.isFriend(this.partnerId));
    this.own(isFriend.listen((isStill) => !isStill && this.close()));
    void this.context.route?.popped.then(() => this.leave());
  }

  protected override dispose(): void {
    IMEventUtils.onLeaveMessagePerson(this.visit);
    super.dispose();
  }

  protected override frontChanged(isFront: boolean): void {
    if (isFront) return;
    // The app may not come back from the background, nor from a call over the chat.
    if (platform.isInForeground.value) this.saveDraft();
    else this.leave();
  }

  private close(): void {
    this.markReadOnLeave = false;
    this.context.route?.close();
  }

  private saveDraft(): void {
    if (this.draft === undefined) return;
    void saveConversationDraft(this.conversationId, this.draft, this.store);
  }

  private leave(): void {
    this.saveDraft();
    if (this.markReadOnLeave) void this.markAsRead();
  }

  private async markAsRead(): Promise<void> {
    const conversations = ConversationListManager.instance;
    try {
      await conversations.updateConversationData(this.conversationId);
      await conversations.markConversationAsRead(this.conversationId);
    } catch (error) {
      chatLog.error(textOf(error));
    }
  }

  private async loadDraft(): Promise<void> {
    const stored = await getConversationDraft(this.conversationId, this.store);
    if (this.draft !== undefined) return;
    this.draft = stored;
    this.panel.state?.setDraft(stored);
  }

  private async loadUserInfo(): Promise<void> {
    await UserInfoManager.instance.fetchUserInfo(this.partnerId);
    IMEventUtils.onEnterMessagePerson(this.visit);
  }

  /** Tries again every second until there is something to show. */
  private readonly loadMessages = async (): Promise<void> => {
    if (!this.mounted) return;
    this.retry ??= this.own(Timer.periodic(retryPause, this.loadAgain));
    this.loads++;
    const load = this.chat.loadMessages(this.mayReplace);
    await Promise.race([load, wait(longestLoad)]);
    this.loads--;
    if (!(await load)) return;
    this.retry?.cancel();
    this.retry = undefined;
  };

  /** One answer may be lost, but a slow messenger gets no faster by more questions. */
  private readonly loadAgain = (): void => {
    if (this.loads < 2) void this.loadMessages();
  };

  /** Further up it would take away what the learner reads, and a short page lets the list jump. */
  private readonly mayReplace = (count: number): boolean =>
    (this.list.state?.offset ?? 1) < 1 && count * lowestRow > this.context.screen.height;

  private readonly loadOlderIfNeeded = (): void => {
    if (!this.list.state) return;
    const { offset, maxOffset } = this.list.state;
    const { height } = this.context.screen;
    const isNearOldest = offset > maxOffset - height;
    this.hasBusySign.value = this.chat.hasOlder && maxOffset > height && isNearOldest;
    if (isNearOldest) void this.chat.loadOlderMessages();
  };

  private readonly sendMsg = (text: string): void => {
    if (!text) return;
    this.counts.sendTextCount++;
    void this.chat.sendMsg(text);
    this.panel.state?.clear();
    this.panel.state?.focus();
    this.list.state?.jumpTo(0);
  };

  private readonly openUserDetail = async (enterFrom = "message_person"): Promise<void> => {
    const friendInfo = this.userInfo;
    if (!friendInfo) return;
    const isFriend = await imServices.openFriendDetail({ friendInfo, enterFrom });
    if (isFriend === false) this.context.route?.close();
  };

  private readonly showMore = (): void => {
    const { partnerId: userId } = this;
    if (!userId) return;
    const afterBlockFriend = () => this.close();
    void imServices.showChatMore({ userId, enterFrom: "message_person", afterBlockFriend });
  };

  private get targetUser() {
    return this.partnerId ? targetUserOf(this.partnerId, this.userInfo) : undefined;
  }

  private call(enterFrom: string): void {
    const { targetUser } = this;
    void imServices.startVideoChatByCalling({ enterFrom, targetUser });
  }

  private readonly callByButton = (): void => {
    this.counts.sendVideoChatButtonCount++;
    this.call("message_person_button");
  };

  /** Takes the partner's invitation up; all other cards call her. */
  private readonly startVideoChat = (message: Message): void => {
    this.counts.sendVideoChatCardCount++;
    const enterFrom = "message_person_card";
    const isInvitation = message.msgType === MessageType.chatInvitation;
    if (!isInvitation || message.sender === this.chat.userId) return this.call(enterFrom);
    const { targetUser } = this;
    void imServices.acceptVideoChatInvite({ enterFrom, targetUser, ...invitationOf(message) });
  };

  private readonly closeKeyboard = (event: MouseEvent): void => {
    if (!isInMessage(event)) this.panel.state?.unfocus();
  };

  // Each part of the page is built by itself.
  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xfff6f6f6}>
        <Part build={this.buildTitleBar} />
        <div
          style={{ flex: 1, minHeight: 0 }}
          onMouseDown={keepKeyboard}
          onClick={this.closeKeyboard}
        >
          <Part build={this.buildMessageList} />
        </div>
        <SendMsgPanel
          viewKey={this.panel}
          onChanged={(text) => (this.draft = text)}
          onSubmitted={this.sendMsg}
          onChatClick={this.callByButton}
        />
        <Part build={this.buildKeyboardRoom} />
      </Column>
    );
  }

  private readonly buildTitleBar = (): ReactNode => (
    <CustomizedAppBar
      context={this.context}
      badgeCount={ConversationListManager.instance.unreadCountBeside(this.conversationId)}
      titleView={
        <OnlineStatusWidget userId={this.partnerId}>
          <Text size={17} weight={QZFonts.medium} color={dark} maxLines={1}>
            {this.userInfo?.nickName}
          </Text>
        </OnlineStatusWidget>
      }
      actions={
        <SimpleButton label="更多" height="100%" width={50} onPressed={this.showMore}>
          {asset(Images.blackMoreIcon)}
        </SimpleButton>
      }
    />
  );

  private readonly buildMessageList = (): ReactNode => (
    <ScrollView
      viewKey={this.list}
      fromEnd
      height="100%"
      padding={{ horizontal: 16, bottom: 20 }}
      onScroll={this.loadOlderIfNeeded}
    >
      <Part build={this.buildMsgLoading} />
      <ListRows items={this.chat.rows.value} keyOf={keyOf} itemBuilder={this.buildMessage} />
    </ScrollView>
  );

  private readonly buildMessage = (row: ChatRow): ReactNode => (
    <MessageCell
      {...row}
      userId={this.chat.userId}
      userInfo={this.userInfo}
      resendMessage={(message) => void this.chat.resendMessage(message)}
      startVideoChat={this.startVideoChat}
      openUserDetail={this.openUserDetail}
    />
  );

  private readonly buildMsgLoading = (): ReactNode => {
    if (!this.isSlow.value && !this.hasBusySign.value) return null;
    return (
      <Box padding={{ top: 20 }} align="center">
        <CustomActivityIndicator radius={10} lineWidth={2} lineColor={light} />
      </Box>
    );
  };

  private readonly buildKeyboardRoom = (): ReactNode => {
    const { padding, keyboardHeight } = this.context.screen;
    const transition = `height ${getKeyboardDuration()}ms ease-out`;
    const height = Math.max(padding.bottom, keyboardHeight);
    return <div style={{ height, transition, background: css(white) }} />;
  };
}

const keepKeyboard = (event: MouseEvent) => {
  if (isInMessage(event)) event.preventDefault();
};

const keyOf = ({ id }: ChatRow) => id;
