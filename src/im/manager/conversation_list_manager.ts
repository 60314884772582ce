import { MessageType } from "@/channels/service/messages";
import { AppInstallManager } from "@/common/manager/app_install_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { Retries } from "@/common/util/retries";
import { canDisplay } from "@/im/manager/conversation_filter";
import { conversationLog as log, ConversationUnread } from "@/im/manager/conversation_unread";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { isVisibleMessage } from "@/im/util/chat_msg_utils";
import {
  authorOf,
  createConversation,
  getSenderIdFromConversation,
  getSenderIdFromConversationId,
  parseConversationList,
} from "@/im/util/im_utils";
import { parseRecords } from "@/im/util/parse_records";
import { IMClient } from "@/packages/zr_im/im_client";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import type { Message } from "@/packages/zr_im/model/im_message";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { elapsedSince, wait } from "@/toolkit/timer";

export enum ManagerStatus {
  initial,
  loading,
  finished,
}

const singleChat = 1;
const retryPause = 600;
const longestPause = 60_000;

/**
 * The conversations of the signed-in user. Only this changes them and their counts. It lives from one
 * sign-in to the messenger to the next sign-out, which empties it.
 */
export class ConversationListManager extends ConversationUnread {
  private static existing: ConversationListManager | undefined;

  static get instance(): ConversationListManager {
    return (ConversationListManager.existing ??= new ConversationListManager());
  }

  readonly status = new Live(ManagerStatus.initial);
  /** False as well when the last load has failed. */
  isLoaded = false;

  /** The load that is under way. */
  private loading: Completer | undefined;
  private readonly loadRetries = new Retries(longestPause);
  private stopListening: (() => void) | undefined;

  private constructor() {
    super();
  }

  /** To be called before the account is loaded. */
  listenIMAccountState(): void {
    NotificationCenter.instance.addObserverWithName(this, "imLoginStatusChange", ({ data }) => {
      this.stopListening?.();
      if (data !== true) return this.reset();
      if (!UserAccountManager.instance.isLogin) return;
      this.stopListening = IMManager.instance.addMessageListener(
        (messages) => void this.onMessage(messages),
      );
      void this.load();
    });
    // The chat may have been left before.
    IMManager.instance.sendEnded.listen((id) => unawaited(this.updateConversationData(id)));
    FriendManager.instance.blocked.listen((userId) => this.deleteConversationByUserId(userId));
    FriendManager.instance.changed.listen(() => this.loadAgain());
    void this.clearBadgeOfGuest();
  }

  /** Ends with the load that runs or that it starts; does nothing while IM is signed out. */
  async loadConversationList({ forceUpdate = false } = {}): Promise<void> {
    if (!IMManager.instance.isLogin || !UserAccountManager.instance.isLogin) return;
    if (forceUpdate || !this.isLoaded) await this.load();
  }

  /** What a learner asks for who misses the list: also tries again what has failed before it. */
  async reload(): Promise<void> {
    if (!IMManager.instance.isLogin) await IMManager.instance.login();
    await this.loadConversationList({ forceUpdate: true });
  }

  /**
   * Reads one conversation anew; the counts follow with the next count. `message` stands for one
   * that the host does not have yet. Without it a refused call fails.
   */
  async updateConversationData(
    conversationId: string,
    { message }: { message?: Message } = {},
  ): Promise<void> {
    const { signal } = this.session;
    // What a load brings may be older, and a list that could not be loaded is not begun with this.
    await this.loadConversationList();
    if (signal.aborted || !this.hasList) return;
    log.info(`更新会话，${conversationId}`);
    const own = message && createConversation(message, IMClient.userId);
    if (own && !canDisplay(own, { checkVisibleMessage: true })) {
      log.info(`不显示类型，${conversationId}`);
      return;
    }
    if (!conversationId) {
      log.error(`cid为空，${conversationId}`);
      return;
    }
    const time = stopwatch();
    const isDeleted = this.noteDeletions();
    const reply = IMClient.getConversations([conversationId]);
    const [found] = parseConversationList(await (message ? reply.catch(() => null) : reply));
    log.info(`获取会话耗时 ${time()}`);
    if (signal.aborted || isDeleted(conversationId)) return;
    const conversation = found ?? (this.find(conversationId) ? undefined : own);
    if (!conversation) {
      log.error(`解析失败，${conversationId}`);
      return;
    }
    if (!found) log.info(`单消息构造会话，${conversationId}`);
    if (!canDisplay(conversation)) {
      log.info(`为不显示类型，${conversationId}`);
      return;
    }
    this.put(conversation);
    if (message?.msgType === MessageType.chatEnded) {
      log.info("闪聊结束，标记会话已读");
      this.markMessageAsRead(message);
    }
    log.info(`更新会话耗时 ${time()}`);
  }

  /** The conversation goes at once. If the host refuses that, the next load brings it back. */
  async deleteConversation(conversationId: string): Promise<void> {
    log.info(`开始删除会话: cid = ${conversationId}`);
    if (!this.find(conversationId)) {
      log.error(`会话不存在: cid = ${conversationId}`);
      return;
    }
    const time = stopwatch();
    this.allConversationList.value = this.without(conversationId);
    this.forgetUnread(conversationId);
    await IMClient.deleteConversation(conversationId);
    log.info(`删除会话耗时 ${time()}`);
  }

  async markConversationAsRead(conversationId: string): Promise<void> {
    log.info(`开始标记会话已读，cid = ${conversationId}`);
    if (!this.find(conversationId)) {
      log.error(`会话不存在，cid = ${conversationId}`);
      return;
    }
    const { signal } = this.session;
    const time = stopwatch();
    await IMClient.markConversationAsRead(conversationId);
    log.info("Native标记会话已读完成");
    // What a load brings may be older.
    await this.loading?.promise;
    if (signal.aborted) return;
    this.allConversationList.value = this.allConversationList.value.map((each) =>
      each.conversationId === conversationId ? new Conversation({ ...each, unreadCount: 0 }) : each,
    );
    await this.countUnread();
    log.info(`标记会话已读耗时 ${time()}`);
  }

  /** Marks the conversation as read if this is all that is unread in it. */
  markMessageAsRead({ conversationId = "", msgId }: Message): void {
    log.info(`开始标记消息已读，msgId = ${msgId}`);
    const conversation = this.find(conversationId);
    if (!conversation) {
      log.error(`会话不存在，msgId = ${msgId}`);
      return;
    }
    const { unreadCount = 0, lastMessage } = conversation;
    if (unreadCount > 1 || (unreadCount === 1 && lastMessage?.msgId !== msgId)) {
      log.error(`有其它未读的消息，不做操作，msgId = ${msgId}`);
      return;
    }
    unawaited(this.markConversationAsRead(conversationId));
  }

  private get hasList(): boolean {
    return this.isLoaded || this.allConversationList.value.length > 0;
  }

  private load(): Promise<void> {
    if (!this.loading) {
      this.loading = new Completer();
      void this.runLoad(this.loading);
    }
    return this.loading.promise;
  }

  private async runLoad(loading: Completer): Promise<void> {
    const { signal } = this.session;
    this.isLoaded = false;
    this.status.value = ManagerStatus.loading;
    const isDone = await this.fetchList(signal).then(
      () => true,
      (error: unknown) => {
        log.error(`会话列表加载失败 ${textOf(error)}`);
        return false;
      },
    );
    if (signal.aborted) return;
    this.isLoaded = isDone;
    this.loading = undefined;
    this.status.value = ManagerStatus.finished;
    loading.complete();
    if (isDone) return this.loadRetries.reset();
    // The badge needs the list, too, whatever the learner looks at.
    void this.loadRetries.next().then(() => this.loadConversationList());
  }

  private async fetchList(session: AbortSignal): Promise<void> {
    const isDeleted = this.noteDeletions();
    const all = await fetchConversations(session);
    const time = stopwatch();
    const hasFriends = await FriendManager.instance.areKnown();
    if (session.aborted) return;
    if (!hasFriends) throw new Error("Nobody knows whose chats to show");
    const shown = all.filter((each) => canDisplay(each) && !isDeleted(each.conversationId));
    this.allConversationList.value = shown;
    log.info(`过滤所有会话列表耗时 ${time()}`);
    log.info(`所有会话过滤之后长度 = ${shown.length}`);
    await this.countUnread();
  }

  /** Answers which conversations go from now on: an answer that is under way may still hold them. */
  private noteDeletions(): (conversationId: string | undefined) => boolean {
    const then = new Set(this.allConversationList.value.map((each) => each.conversationId));
    return (id) => then.has(id) && !this.find(id);
  }

  private async loadAgain(): Promise<void> {
    await this.loading?.promise;
    await this.loadConversationList({ forceUpdate: true });
  }

  private async onMessage(messages: readonly Message[]): Promise<void> {
    const { signal } = this.session;
    const news = messages
      .filter(
        ({ sender, msgType }) =>
          sender !== IMClient.userId ||
          msgType === MessageType.mutualLike ||
          msgType === MessageType.friendAccepted,
      )
      .sort((a, b) => (a.createdAt ?? 0) - (b.createdAt ?? 0));
    if (news.length === 0) return;
    const latest = new Map<string, Message>();
    for (const message of news) {
      const { msgType, msgId, conversationId = "" } = message;
      log.info(`收到消息，type = ${msgType}， msgId = ${msgId}，cid = ${conversationId}`);
      const before = latest.get(conversationId);
      if (msgType === MessageType.friendshipEnded) this.endFriendship(message);
      // What no chat shows must not hide the text before it.
      else if (!before || !isVisibleMessage(before) || isVisibleMessage(message)) {
        latest.set(conversationId, message);
      }
    }
    for (const message of news) if (isFriendship(message)) void meetFriend(message);
    for (const [id, message] of latest) await this.updateConversationData(id, { message });
    if (!signal.aborted) await this.countUnread();
  }

  private endFriendship(message: Message): void {
    const userId = authorOf(message);
    if (!userId) return;
    FriendManager.instance.updateFriendship(userId, false);
    this.deleteConversationByUserId(userId);
  }

  private deleteConversationByUserId(userId: string): void {
    log.info(`开始删除会话: uid = ${userId}`);
    const found = this.allConversationList.value.find(
      (each) =>
        each.conversationType === singleChat &&
        getSenderIdFromConversation(each, IMClient.userId) === userId,
    );
    if (found) unawaited(this.deleteConversation(found.conversationId ?? ""));
    else log.error(`会话不存在: uid = ${userId}`);
  }

  private find(conversationId: string | undefined): Conversation | undefined {
    return this.allConversationList.value.find((each) => each.conversationId === conversationId);
  }

  private without(conversationId: string | undefined): Conversation[] {
    return this.allConversationList.value.filter((each) => each.conversationId !== conversationId);
  }

  /** On top, unless there are later ones. */
  private put(conversation: Conversation): void {
    const others = this.without(conversation.conversationId);
    const list = [conversation, ...others];
    if (others[0] && timeOf(conversation) < timeOf(others[0])) {
      list.sort((a, b) => timeOf(b) - timeOf(a));
    }
    this.allConversationList.value = list;
  }

  private reset(): void {
    log.info("重置数据");
    this.session.abort();
    this.session = new AbortController();
    this.loading?.complete();
    this.loading = undefined;
    this.isLoaded = false;
    this.loadRetries.reset();
    this.status.value = ManagerStatus.initial;
    this.allConversationList.value = [];
    this.forgetAllUnread();
  }

  /** The icon may still show what an account had. */
  private async clearBadgeOfGuest(): Promise<void> {
    await UserAccountManager.instance.loginStatusReady.promise;
    if (UserAccountManager.instance.isLogin) return;
    log.info("App未登录，设置角标为0");
    this.publishUnread();
  }
}

/** Right after a sign-in the host may not have them yet: an empty list is asked for again. */
async function fetchConversations(session: AbortSignal): Promise<Conversation[]> {
  const isFirst = !platform.isIOS || (await AppInstallManager.isFirstInstall);
  for (let retries = isFirst ? 7 : 4; ; retries--) {
    log.info("开始拉取会话列表");
    const time = stopwatch();
    const answer = await IMClient.getAllConversations();
    // What cannot be read does not mean that there are none.
    const found = parseRecords(answer ?? "[]", Conversation.fromJson);
    log.info(`网络拉取会话列表耗时 ${time()}`);
    log.info(`所有会话长度 = ${found.length}`);
    if (found.length > 0 || retries === 0) return found;
    await wait(retryPause);
    if (session.aborted) return found;
    log.error("消息会话列表为空，重试拉取");
  }
}

const isFriendship = ({ msgType }: Message): boolean =>
  msgType === MessageType.friendAccepted || msgType === MessageType.mutualLike;

/** Anybody can send a message that says so. */
async function meetFriend(message: Message): Promise<void> {
  const { msgType, sender, conversationId } = message;
  const isOwn = sender === IMClient.userId;
  const userId = isOwn ? getSenderIdFromConversationId(conversationId, sender) : authorOf(message);
  if (!userId || !(await FriendManager.instance.hasBecomeFriend(userId))) return;
  // The statistics hear of that where she accepts.
  if (isOwn && msgType === MessageType.friendAccepted) return;
  const { IMEventUtils } = await import("@/im/util/im_event_utils");
  const source = msgType === MessageType.mutualLike ? "match" : "message_new_friend";
  IMEventUtils.onNewFriendEvent({ source, userId });
}

function unawaited(work: Promise<void>): void {
  work.catch((error: unknown) => log.error(textOf(error)));
}

/** Answers how long it has been running. */
function stopwatch(): () => string {
  const start = performance.now();
  return () => `${elapsedSince(start)}ms`;
}

const timeOf = ({ updatedTime = 0 }: Conversation) => updatedTime;
