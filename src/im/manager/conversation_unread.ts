import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { IMManager } from "@/im/manager/im_manager";
import { MessageType } from "@/im/model/message_type";
import { commitUnreadCount } from "@/im/utils/im_http_util";
import {
  conversationFunctionType,
  FunctionType,
  messageExtFromUserValue,
} from "@/im/utils/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Derived, Live } from "@/toolkit/live";
import { textOf } from "@/toolkit/text_of";

type Counts = ReadonlyMap<string, number>;

const messagesTab = 3;
const dot = -1;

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
  private begun = 0;
  private shown = 0;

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

  protected async countUnread(): Promise<void> {
    const { signal } = this.session;
    const number = ++this.begun;
    const start = Date.now();
    const counted = await Promise.all(
      this.allConversationList.value.map(async (conversation) => {
        const { conversationId = "" } = conversation;
        const old = this.getConversationUnreadCount(conversationId);
        return [conversationId, await badgeOf(conversation).catch(() => old)] as const;
      }),
    );
    // A later count may have been quicker.
    if (signal.aborted || number < this.shown) return;
    this.shown = number;
    const listed = new Set(this.allConversationList.value.map((each) => each.conversationId));
    this.unreadCounts.value = new Map(counted.filter(([id, count]) => count && listed.has(id)));
    conversationLog.info(`未读数详情：${textOf(this.unreadCounts.value)}`);
    this.publishUnread();
    conversationLog.info(`计算未读数耗时 ${Date.now() - start}ms`);
  }

  protected forgetUnread(conversationId: string): void {
    this.unreadCounts.value = without(this.unreadCounts.value, conversationId);
    this.publishUnread();
  }

  protected forgetAllUnread(): void {
    this.unreadCounts.value = new Map();
    this.publishUnread();
  }

  protected publishUnread({ setBadge = true } = {}): void {
    if (UserAccountManager.instance.isCurUserUnderage) {
      this.unreadCounts.value = new Map();
      conversationLog.info("未成年人，消息tab角标不显示");
    }
    const badgeCount = this.displayUnreadCount.value;
    const total = Math.max(badgeCount, 0);
    void commitUnreadCount(total);
    void DevicePlugin.instance.setAppBadgeNumber(total);
    if (setBadge) homeKey.state?.setBadge({ tabIndex: messagesTab, badgeCount });
    const center = NotificationCenter.instance;
    center.postNotificationWithName("messageUnreadCount", { data: badgeCount });
    conversationLog.info(`未读数显示角标 = ${badgeCount}`);
  }
}

/**
 * How much is unread in a conversation: in requests and invitations each sender counts once. For
 * those it reads their newest page, which sets the host's paging position back.
 */
export async function computeConversationUnreadCount(
  conversation: Conversation | undefined,
): Promise<number> {
  const { conversationId = "", unreadCount = 0 } = conversation ?? {};
  if (unreadCount <= 0) return 0;
  const kind = conversationFunctionType(conversation, IMClient.userId);
  const isRequest = kind === FunctionType.friendRequest || kind === FunctionType.videoChatRequest;
  if (!isRequest) return unreadCount;
  const page = (await IMManager.instance.getInitMessages(conversationId)) ?? [];
  return new Set(page.slice(0, unreadCount).map(messageExtFromUserValue)).size;
}

async function badgeOf(conversation: Conversation): Promise<number> {
  const count = await computeConversationUnreadCount(conversation);
  const isNewFriend = conversation.lastMessage?.msgType === MessageType.mutualLike;
  return count === 1 && isNewFriend ? dot : count;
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
