import { MessageType } from "@/channels/service/messages";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { currentSceneName } from "@/common/util/common_page_observer";
import { FriendManager } from "@/im/manager/friend_manager";
import { imLog, IMSession } from "@/im/manager/im_session";
import { mayComeIn } from "@/im/manager/message_gate";
import { isMatchSuccessOrAcceptFriend } from "@/im/util/chat_msg_utils";
import {
  authorOf,
  getSenderIdFromConversationId,
  messageExtDoNotIncreaseUnread,
} from "@/im/util/im_utils";
import { parseRecords } from "@/im/util/parse_records";
import { IMClient } from "@/packages/zr_im/im_client";
import { Message } from "@/packages/zr_im/model/im_message";
import { guarded } from "@/toolkit/guarded";
import { Stream } from "@/toolkit/stream";

/** All listeners get the same list: it is to be read only, as are the messages. */
type MessageListener = (messages: readonly Message[]) => void;

const vibrationPause = 800;

/** Those that the phone vibrates for whoever sends them; for all others only friends. */
const vibrating = new Set<number | undefined>([
  MessageType.linkNotice,
  MessageType.chatInvitation,
  MessageType.friendRequest,
  MessageType.systemPopup,
]);

/**
 * All messages come and go through this, once the learner is signed in to the messenger: until then
 * its chats may be somebody else's. Each pushed one that its sender may send is handed on once,
 * without the texts that the user has typed. Nothing is kept here: each listener has its own.
 */
export class IMManager extends IMSession {
  private static existing: IMManager | undefined;

  static get instance(): IMManager {
    return (IMManager.existing ??= new IMManager());
  }

  /** Tells of a conversation in which a message has been sent, or has failed. */
  readonly sendEnded = new Stream<string>();

  private listeners: readonly MessageListener[] = [];
  private lastVibration = -Infinity;

  private constructor() {
    super();
  }

  /** The latest listener is called first. Answers what takes it away: `own` it in a view. */
  addMessageListener(listener: MessageListener): () => void {
    if (!this.listeners.includes(listener)) this.listeners = [listener, ...this.listeners];
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }

  /** Answers whether it was sent. Fails when the host refuses the call. */
  sendMessage(
    conversationId: string,
    {
      text = "",
      type = MessageType.text,
      ext = {},
    }: { text?: string; type?: MessageType; ext?: Record<string, string> } = {},
  ): Promise<boolean> {
    const account = UserAccountManager.instance;
    const partner = getSenderIdFromConversationId(conversationId, IMClient.userId);
    const sender = {
      avatar: account.getUserAvatar(),
      nick_name: account.getUserNickName(),
      is_friend: FriendManager.instance.isFriend(partner) ? "1" : "0",
    };
    const options = { type, ext: { ...ext, ...sender } };
    return this.deliver(conversationId, () => IMClient.sendMessage(text, conversationId, options));
  }

  /** As `sendMessage`, for one that the messenger has and could not send. */
  resendMessage(conversationId: string, uuid: string): Promise<boolean> {
    return this.deliver(conversationId, () => IMClient.resendMessage(conversationId, uuid));
  }

  private async deliver(
    conversationId: string,
    send: () => Promise<boolean | null>,
  ): Promise<boolean> {
    if (!this.isLogin) throw new Error("Nobody is signed in to the messenger");
    try {
      return (await send()) === true;
    } finally {
      this.sendEnded.add(conversationId);
    }
  }

  /**
   * The newest page, the newest message first; undefined when the host answers nothing. It sets
   * back what `getOlderMessages` answers next, for everybody who reads this conversation.
   */
  async getInitMessages(conversationId: string): Promise<Message[] | undefined> {
    await this.loginCompleter.promise;
    const page = readPage(await IMClient.getInitMessages(conversationId));
    if (page) imLog.info(`拉取会话消息数：${page.length} 会话id：${conversationId}`);
    else imLog.error(`拉取会话消息失败，会话id：${conversationId}`);
    return page;
  }

  /** The page before the one that came last. */
  async getOlderMessages(conversationId: string): Promise<Message[] | undefined> {
    await this.loginCompleter.promise;
    imLog.info(`拉取会话旧消息，${conversationId}`);
    const page = readPage(await IMClient.getOlderMessages(conversationId));
    if (page) imLog.info(`会话旧消息数 = ${page.length}，${conversationId}`);
    else imLog.info(`会话旧消息拉取失败或者为空，${conversationId}`);
    return page;
  }

  protected override onMessage(text: string): string {
    const all = parseRecords(text, Message.fromJson);
    const kinds = all.map(({ msgType, msgId }) => `${msgType} ${msgId}`).join(", ");
    imLog.info(`dart层收到消息：${all.length} (${kinds})`);
    imLog.info(`当前uid: ${IMClient.userId ?? null}`);
    const messages = all.filter((message) => !isOwnText(message) && mayComeIn(message));
    for (const listener of this.listeners) guarded(() => listener(messages));
    for (const message of all) if (isMatchSuccessOrAcceptFriend(message)) meetBlocked(message);
    this.vibrateIfNeeded(messages);
    return "";
  }

  private vibrateIfNeeded(messages: readonly Message[]): void {
    if (!UserAccountManager.instance.isLogin || currentSceneName() === "VideoChatPage") return;
    const isNews = messages.some(
      (message) =>
        message.sender !== IMClient.userId &&
        !messageExtDoNotIncreaseUnread(message) &&
        (vibrating.has(message.msgType) || FriendManager.instance.isFriend(authorOf(message))),
    );
    const now = performance.now();
    if (!isNews || now - this.lastVibration < vibrationPause) return;
    this.lastVibration = now;
    DevicePlugin.instance.vibrate();
  }
}

/** The learner may have asked her to be a friend again: not her word counts, but the service's. */
function meetBlocked(message: Message): void {
  const { instance: friends } = FriendManager;
  const userId = authorOf(message);
  if (userId && friends.isInBlackList(userId)) void friends.hasBecomeFriend(userId);
}

const isOwnText = ({ sender, msgType }: Message) =>
  sender === IMClient.userId && msgType === MessageType.text;

function readPage(text: string | null): Message[] | undefined {
  if (text === null) return undefined;
  const messages = parseRecords(text, Message.fromJson);
  // Some hosts begin with the oldest: of the same moment the place in the page decides.
  if (timeOf(messages[0]) < timeOf(messages.at(-1))) messages.reverse();
  return messages.sort((a, b) => timeOf(b) - timeOf(a));
}

const timeOf = (message: Message | undefined) => message?.createdAt ?? 0;
