import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  acceptFriend,
  addFriend,
  addIntoBlacklist,
  deleteBlackList,
} from "@/common/util/chat_http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { FriendInfo } from "@/im/model/friend_info";
import { getFriendList } from "@/im/utils/im_http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { Preferences } from "@/toolkit/preferences";
import { Stream } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";

type Ids = readonly string[];

const info = (message: string) => void Alog.info("QZFriendManager", message);

/**
 * Who is a friend of the signed-in user, and who is blocked. Only this changes the two lists, stores
 * them and posts "friendshipChanged" with the user's id. The conversations follow it, not the other
 * way round. All ids are those of users.
 */
export class FriendManager {
  static readonly instance = new FriendManager();

  /** Tells of somebody who has just been blocked, and whose chat is to go. */
  readonly blocked = new Stream<string>();
  /** Tells that the service has other friends than those by whom the chats were chosen. */
  readonly corrected = new Stream<void>();

  /** Settled once the lists can be relied on. There is none before the first sign-in. */
  loadCompleter: Completer | undefined;

  private readonly friendList = new Live<Ids>([]);
  private readonly blackList = new Live<Ids>([]);
  /** Counts the accounts: an answer for an earlier one says nothing about this one. */
  private account = 0;
  /** Counts what an answer that is under way may not know of. */
  private changes = 0;
  private hasFailed = false;

  private constructor() {}

  /** To be called before the account is loaded. */
  listenAccountState(): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", ({ data }) => {
      this.account++;
      if (data === true) void this.load();
      else this.reset();
    });
  }

  /** A view that asks in `build` is built again when the friends change. */
  isFriend(userId: string | undefined): boolean {
    return userId !== undefined && this.friendList.value.includes(userId);
  }

  isInBlackList(userId: string | undefined): boolean {
    return userId !== undefined && this.blackList.value.includes(userId);
  }

  /** Takes note of a friendship that began or ended elsewhere. */
  updateFriendship(userId: string, isFriend: boolean): void {
    if (!isFriend) this.friendList.value = without(this.friendList.value, userId);
    else if (!this.isFriend(userId)) this.befriend(userId);
    this.friendshipChanged(userId);
    void store(friendKey, this.friendList.value);
  }

  /** Answers null, or a text that says why it failed. The friendship begins with the answer. */
  requestToAddFriend(userId: string): Promise<string | null> {
    return addFriend(userId);
  }

  /** Answers null, or a text that says why it failed. */
  async acceptFriendRequest(userId: string): Promise<string | null> {
    const { account } = this;
    const failure = await acceptFriend(userId);
    if (failure !== null || account !== this.account) return failure;
    if (!this.isFriend(userId)) {
      this.befriend(userId);
      this.friendshipChanged(userId);
    }
    void store(friendKey, this.friendList.value);
    void this.fetch();
    return null;
  }

  /** Answers whether the user is blocked now. It also ends the friendship. */
  async blockFriend(userId: string): Promise<boolean> {
    const { account } = this;
    const isDone = (await addIntoBlacklist(userId)) === null;
    if (!isDone || account !== this.account) return isDone;
    this.friendList.value = without(this.friendList.value, userId);
    this.blackList.value = [...this.blackList.value, userId];
    this.friendshipChanged(userId);
    void store(friendKey, this.friendList.value);
    void store(blackKey, this.blackList.value);
    void this.fetch();
    this.blocked.add(userId);
    return true;
  }

  /** Answers whether the user is no longer blocked. It does not make a friend again. */
  async unblockFriend(userId: string): Promise<boolean> {
    const { account } = this;
    const isDone = (await deleteBlackList([userId])) === null;
    if (!isDone || account !== this.account) return isDone;
    this.changes++;
    this.blackList.value = without(this.blackList.value, userId);
    void store(blackKey, this.blackList.value);
    void this.fetch();
    return true;
  }

  /** Asks for the lists again if the service has not answered the last time. */
  retryFailedLoad(): void {
    if (this.hasFailed) void this.load();
  }

  private befriend(userId: string): void {
    this.friendList.value = [...this.friendList.value, userId];
    this.blackList.value = without(this.blackList.value, userId);
  }

  private friendshipChanged(userId: string): void {
    this.changes++;
    NotificationCenter.instance.postNotificationWithName("friendshipChanged", { data: userId });
  }

  private async load(): Promise<void> {
    const { account } = this;
    const completer = (this.loadCompleter = new Completer());
    const preferences = await Preferences.instance();
    if (account === this.account) {
      const friends = readIds(preferences, friendKey);
      const blocked = readIds(preferences, blackKey);
      this.friendList.value = friends;
      this.blackList.value = blocked;
      info(`本地好友: ${textOf(friends)}, 黑名单: ${textOf(blocked)}`);
      const isKnown = friends.length + blocked.length > 0;
      if (isKnown) completer.complete();
      await this.fetch();
      this.logLists(isKnown);
    }
    completer.complete();
  }

  private logLists(isKnown: boolean): void {
    const [friends, blocked] = [this.friendList.value, this.blackList.value];
    if (isKnown) info(`服务端好友: ${textOf(friends)}, 黑名单: ${textOf(blocked)}`);
    else info(`服务端好友个数: ${friends.length}, 黑名单个数: ${blocked.length}`);
  }

  private async fetch(): Promise<void> {
    const { account, changes } = this;
    const data = await getFriendList();
    if (account !== this.account) return;
    if (changes !== this.changes) return this.fetch();
    const friends = data && idsOf(data.friends);
    const blocked = data && idsOf(data.black_list);
    this.hasFailed = !friends || !blocked;
    if (!friends || !blocked) return;
    const isCorrection = this.loadCompleter?.isCompleted && !isSame(friends, this.friendList.value);
    this.friendList.value = friends;
    this.blackList.value = blocked;
    void store(friendKey, friends);
    void store(blackKey, blocked);
    if (isCorrection) this.corrected.add();
  }

  private reset(): void {
    this.hasFailed = false;
    this.friendList.value = this.blackList.value = [];
    info("清空好友数据");
  }
}

const friendKey = "qz_friend_list";
const blackKey = "qz_black_list";

function storageKey(list: string): string {
  return `${list}_${UserAccountManager.instance.user?.userId ?? IMClient.userId ?? 0}`;
}

function readIds(preferences: Preferences, list: string): string[] {
  const stored = preferences.getStringList(storageKey(list)) ?? [];
  return stored.filter((id) => /^\d+$/.test(id));
}

async function store(list: string, ids: Ids): Promise<void> {
  const key = storageKey(list);
  await (await Preferences.instance()).setStringList(key, ids);
}

/** The ids in a list of user cards; undefined for what is no list. */
function idsOf(list: unknown): string[] | undefined {
  const cards = list ?? [];
  if (!Array.isArray(cards)) return undefined;
  const ids = cards.flatMap((card) => FriendInfo.fromJson(card)?.userId ?? []);
  if (ids.length < cards.length) info(`${cards.length - ids.length} damaged cards are left out`);
  return ids;
}

/** Takes out the first one. */
function without(ids: Ids, id: string): Ids {
  const index = ids.indexOf(id);
  return ids.filter((_, place) => place !== index);
}

function isSame(ids: Ids, others: Ids): boolean {
  const known = new Set(others);
  return ids.length === others.length && ids.every((id) => known.has(id));
}
