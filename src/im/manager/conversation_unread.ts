import { MessageType } from "@/channels/service/messages";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { OfLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { ReplyOrder } from "@/common/util/reply_order";
import { Retries } from "@/common/util/retries";
import { IMManager } from "@/im/manager/im_manager";
import { commitUnreadCount } from "@/im/util/im_http_util";
import {
  conversationFunctionType,
  FunctionType,
  messageExtFromUserValue,
} from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Derived, Live } from "@/toolkit/live";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

type Counts = ReadonlyMap<string, number>;

const dot = -1;
const countPause = 500;

const tag = "CONVManager";
export const conversationLog = {
  info: (message: string) => void Alog.info(tag, message),
  error: (message: string) => void Alog.error(tag, message),
};

/**
 * The conversations, what is unread in them, and the badges of the messages tab and the app's icon.
 * After each count it posts "messageUnreadCount" with the display count.
 *
 * Unread counts: above 0 a number, below 0 a dot without one, 0 nothing. The host's own count is in
 * the conversation and may be higher: somebody who asks twice counts once here.
 */
export abstract class ConversationUnread {
  /** In the order of the list. A conversation that changes is a new object. */
  readonly allConversationList = new Live<readonly Conversation[]>([]);
  /** By conversation; one without unread messages has no entry. */
  readonly unreadCounts = new Live<Counts>(new Map(), isSame);
  /** All that is unread; with nothing but dots minus their number. */
  readonly displayUnreadCount = new Derived(() => displayCountOf(this.unreadCounts.value));

  /** Aborted by the sign-out: what began before must change nothing after it. */
  protected session = new AbortController();
  private readonly order = new ReplyOrder();
  private pause = Promise.resolve();
  private nextCount: Promise<void> | undefined;
  private readonly retries = new Retries();
  /** A conversation that has not changed is not counted again. */
  private readonly badges = new WeakMap<Conversation, number>();
  /** The number that the service has. */
  private readonly committed = new OfLearner<{ total?: number | undefined }>(() => ({}));

  getConversationUnreadCount(conversationId: string | undefined): number {
    return this.unreadCounts.value.get(conversationId ?? "") ?? 0;
  }

  /** The display count of all other conversations, for the badge in a chat's title. */
  unreadCountBeside(conversationId: string | undefined): number {
    return displayCountOf(without(this.unreadCounts.value, conversationId));
  }

  /** Brings the badge of the app's icon up to date when the learner leaves the app. */
  enterBackground(): void {
    const total = Math.max(this.displayUnreadCount.value, 0);
    void DevicePlugin.instance.setAppBadgeNumber(total);
    conversationLog.info(`退到后台，设置 app badge = ${total}`);
  }

  /** At once, but then not for a moment, since messages come in bursts. */
  protected countUnread(): Promise<void> {
    this.nextCount ??= this.pause.then(() => {
      this.nextCount = undefined;
      this.pause = wait(countPause);
      return this.count();
    });
    return this.nextCount;
  }

  private async count(): Promise<void> {
    const { signal } = this.session;
    const isLatest = this.order.next();
    let isComplete = true;
    const counted = await Promise.all(
      this.allConversationList.value.map(async (conversation) => {
        const { conversationId = "" } = conversation;
        const old = this.getConversationUnreadCount(conversationId);
        const badge = await this.badgeOf(conversation).catch(() => undefined);
        isComplete &&= badge !== undefined;
        return [conversationId, badge ?? old] as const;
      }),
    );
    if (signal.aborted || !isLatest()) return;
    const listed = new Set(this.allConversationList.value.map((each) => each.conversationId));
    this.unreadCounts.value = new Map(counted.filter(([id, count]) => count && listed.has(id)));
    conversationLog.info(`未读数详情：${textOf(this.unreadCounts.value)}`);
    this.publishUnread();
    if (isComplete) return this.retries.reset();
    void this.retries.next().then(() => {
      if (!signal.aborted) void this.countUnread();
    });
  }

  private async badgeOf(conversation: Conversation): Promise<number> {
    const known = this.badges.get(conversation);
    const badge = known ?? (await computeConversationUnreadCount(conversation));
    this.badges.set(conversation, badge);
    return badge;
  }

  protected forgetUnread(conversationId: string): void {
    this.unreadCounts.value = without(this.unreadCounts.value, conversationId);
    this.publishUnread();
  }

  protected forgetAllUnread(): void {
    this.retries.reset();
    this.unreadCounts.value = new Map();
    this.publishUnread();
  }

  protected publishUnread(): void {
    const { isLogin, isCurUserUnderage } = UserAccountManager.instance;
    if (isCurUserUnderage) {
      this.unreadCounts.value = new Map();
      conversationLog.info("未成年人，消息tab角标不显示");
    }
    const badgeCount = this.displayUnreadCount.value;
    const total = Math.max(badgeCount, 0);
    void this.commit(total);
    void DevicePlugin.instance.setAppBadgeNumber(total);
    // The badge of who is signed out is the home page's, which leads her there.
    if (isLogin) homeKey.state?.setBadge({ tabIndex: messagesTab, badgeCount });
    const center = NotificationCenter.instance;
    center.postNotificationWithName("messageUnreadCount", { data: badgeCount });
    conversationLog.info(`未读数显示角标 = ${badgeCount}`);
  }

  private async commit(total: number): Promise<void> {
    const { value: committed } = this.committed;
    if (committed.total === total) return;
    committed.total = total;
    const failure = await commitUnreadCount(total);
    if (failure !== null) committed.total = undefined;
  }
}

/**
 * How much is unread in a conversation: in requests and invitations each sender counts once. For
 * those it reads their newest page, which sets the host's paging position back.
 */
async function computeConversationUnreadCount(conversation: Conversation): Promise<number> {
  const { conversationId = "", unreadCount = 0, lastMessage } = conversation;
  if (unreadCount <= 0) return 0;
  const kind = conversationFunctionType(conversation, IMClient.userId);
  const isRequest = kind === FunctionType.friendRequest || kind === FunctionType.videoChatRequest;
  if (!isRequest) {
    return unreadCount === 1 && lastMessage?.msgType === MessageType.mutualLike ? dot : unreadCount;
  }
  const page = await IMManager.instance.getInitMessages(conversationId);
  // Right after a sign-in it is still empty.
  if (!page?.length) throw new Error("Nobody knows who has asked");
  return new Set(page.slice(0, unreadCount).map(messageExtFromUserValue)).size;
}

function without(counts: Counts, conversationId: string | undefined): Counts {
  return new Map([...counts].filter(([id]) => id !== conversationId));
}

function isSame(counts: Counts, others: Counts): boolean {
  return counts.size === others.size && [...counts].every(([id, n]) => others.get(id) === n);
}

function displayCountOf(counts: Counts): number {
  const all = [...counts.values()];
  const total = all.filter((count) => count > 0).reduce((sum, count) => sum + count, 0);
  return total || 0 - all.filter((count) => count < 0).length;
}
