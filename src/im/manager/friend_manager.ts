import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  acceptFriend,
  addFriend,
  addIntoBlacklist,
  deleteBlackList,
} from "@/common/util/chat_http_util";
import { learnerStore, OfLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Retries } from "@/common/util/retries";
import { getFriendList } from "@/im/util/im_http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { Live } from "@/toolkit/live";
import { Stream } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";
import { Timer, wait } from "@/toolkit/timer";

type Ids = readonly string[];

interface Lists {
  readonly friends: Ids;
  readonly blocked: Ids;
}

/** What is not said has not changed. */
interface News {
  readonly isFriend?: boolean;
  readonly isBlocked?: boolean;
}

const info = (message: string) => void Alog.info("QZFriendManager", message);

const friendKey = "qz_friend_list";
const blackKey = "qz_black_list";

/** The service's lists may be behind what it has just done. */
const lag = 10_000;
const pausesOfLooks = [1000, 3000, lag];
const lookPatience = 3000;
const answerPatience = 5000;
const longestPause = 60_000;

/** Whom one learner knows. */
class Circle {
  readonly friends = new Live<Ids>([]);
  readonly blocked = new Live<Ids>([]);
  /** Whether the lists are hers, if only as they were the last time. */
  isKnown = false;
  /** Whether they are those of the service. */
  isCurrent = false;
  /** Counts what a reply that is under way may not know of. */
  changes = 0;
  /** What has happened to users a moment ago: it counts until the service's lists have it, too. */
  readonly news = new Map<string, News>();
  restoring: Promise<void> | undefined;
  fetching: Promise<void> | undefined;
  readonly retries = new Retries(longestPause);
}

/**
 * Who is a friend of the learner, and who is blocked. Only this changes the two lists, stores them
 * and posts "friendshipChanged" with the user's id. The conversations follow it, not the other way
 * round. All ids are those of users.
 */
export class FriendManager {
  static readonly instance = new FriendManager();

  /** Tells of somebody who has just been blocked, and whose chat is to go. */
  readonly blocked = new Stream<string>();
  /** Tells that the friends are others than those by whom the chats were chosen. */
  readonly changed = new Stream<void>();

  private readonly circle = new OfLearner(() => new Circle());

  private constructor() {}

  /** To be called before the account is loaded. */
  listenAccountState(): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", () => {
      if (UserAccountManager.instance.isLogin) void this.areKnown();
    });
  }

  /** A view that asks in `build` is built again when the friends change. */
  isFriend(userId: string | undefined): boolean {
    return userId !== undefined && this.circle.value.friends.value.includes(userId);
  }

  isInBlackList(userId: string | undefined): boolean {
    return userId !== undefined && this.circle.value.blocked.value.includes(userId);
  }

  /** Answers whether the lists can be relied on, if only as they were the last time. */
  async areKnown(): Promise<boolean> {
    const { value: circle } = this.circle;
    await (circle.restoring ??= restore(circle));
    const fetching = circle.isCurrent ? undefined : this.fetch(circle);
    if (!circle.isKnown) await fetching;
    return circle.isKnown;
  }

  /** Asks the service for the lists of now: a reply that is under way may be older. */
  refresh(): Promise<void> {
    const { value: circle } = this.circle;
    circle.changes++;
    return this.fetch(circle);
  }

  /** Answers whether a friendship has begun, as somebody says: only the service knows. */
  async hasBecomeFriend(userId: string): Promise<boolean> {
    const { value: circle } = this.circle;
    const news = circle.news.get(userId);
    // Whom the learner has just blocked, a list that is behind still calls her friend.
    if (news?.isFriend === false && !news.isBlocked) circle.news.delete(userId);
    const isFriend = () => circle.friends.value.includes(userId);
    return (await this.look(circle, isFriend)) || this.lookAgain(circle, isFriend);
  }

  /** Takes note of a friendship that has begun or ended. */
  updateFriendship(userId: string, isFriend: boolean): void {
    this.note(userId, isFriend ? { isFriend, isBlocked: false } : { isFriend });
    NotificationCenter.instance.postNotificationWithName("friendshipChanged", { data: userId });
  }

  /** Answers null, or a text that says why it failed. The friendship begins with the answer. */
  requestToAddFriend(userId: string): Promise<string | null> {
    return addFriend(userId);
  }

  /** Answers null, or a text that says why it failed. */
  async acceptFriendRequest(userId: string): Promise<string | null> {
    return this.act(
      acceptFriend(userId),
      () => this.isFriend(userId),
      () => this.updateFriendship(userId, true),
    );
  }

  /** Answers whether the user is blocked now. It also ends the friendship. */
  async blockFriend(userId: string): Promise<boolean> {
    const failure = await this.act(
      addIntoBlacklist(userId),
      () => this.isInBlackList(userId),
      () => {
        this.updateFriendship(userId, false);
        this.note(userId, { isBlocked: true });
        this.blocked.add(userId);
      },
    );
    return failure === null;
  }

  /** Answers whether the user is no longer blocked. It does not make a friend again. */
  async unblockFriend(userId: string): Promise<boolean> {
    const failure = await this.act(
      deleteBlackList([userId]),
      () => !this.isInBlackList(userId),
      () => this.note(userId, { isBlocked: false }),
    );
    return failure === null;
  }

  /**
   * Takes note of what the service has done for the learner, and has it say what it has now. An
   * answer can get lost after it was done, so a failure counts only if the lists bear it out.
   */
  private async act(
    request: Promise<string | null>,
    isDone: () => boolean,
    takeNote: () => void,
  ): Promise<string | null> {
    const { value: circle } = this.circle;
    const failure = await this.outcomeOf(request, circle, isDone);
    const look = () => Promise.race([this.look(circle, isDone), wait(lookPatience)]);
    if (failure === null || (await look())) {
      if (circle !== this.circle.value) return failure;
      takeNote();
      void this.fetch(circle);
      return null;
    }
    void this.lookAgain(circle, isDone).then((isDoneAfterAll) => isDoneAfterAll && takeNote());
    return failure;
  }

  /** An answer that does not come soon may be lost: the lists tell as well. */
  private async outcomeOf(
    request: Promise<string | null>,
    circle: Circle,
    isDone: () => boolean,
  ): Promise<string | null> {
    const answer = await Promise.race([request, wait(answerPatience)]);
    if (answer !== undefined) return answer;
    return (await this.look(circle, isDone)) ? null : request;
  }

  /** Answers whether the service's lists of now show it. */
  private async look(circle: Circle, isThere: () => boolean): Promise<boolean> {
    if (circle !== this.circle.value) return false;
    await this.refresh();
    return circle === this.circle.value && circle.isCurrent && isThere();
  }

  private async lookAgain(circle: Circle, isThere: () => boolean): Promise<boolean> {
    for (const pause of pausesOfLooks) {
      await wait(pause);
      if (await this.look(circle, isThere)) return true;
    }
    return false;
  }

  private note(userId: string, latest: News): void {
    const { value: circle } = this.circle;
    const news = { ...circle.news.get(userId), ...latest };
    circle.news.set(userId, news);
    this.change(
      changed({ friends: circle.friends.value, blocked: circle.blocked.value }, userId, news),
    );
    Timer.once(lag, () => {
      if (circle.news.get(userId) !== news) return;
      circle.news.delete(userId);
      if (circle === this.circle.value) void this.fetch(circle);
    });
  }

  private change({ friends, blocked }: Lists, areAll = this.circle.value.isKnown): void {
    const { value: circle } = this.circle;
    const areOthers = circle.isKnown && !isSame(friends, circle.friends.value);
    circle.changes++;
    circle.friends.value = friends;
    circle.blocked.value = blocked;
    circle.isKnown = areAll;
    // One friend alone must not stand for all at the next start.
    if (areAll) void store(friends, blocked);
    if (areOthers) this.changed.add();
  }

  private fetch(circle: Circle): Promise<void> {
    circle.fetching ??= this.askService(circle).finally(() => (circle.fetching = undefined));
    return circle.fetching;
  }

  private async askService(circle: Circle): Promise<void> {
    const { changes } = circle;
    const lists = await getFriendList();
    if (circle !== this.circle.value) return;
    if (changes !== circle.changes) return this.askService(circle);
    circle.isCurrent = typeof lists !== "string";
    if (typeof lists === "string") return void this.askAgain(circle);
    circle.retries.reset();
    const { friends, blocked = circle.blocked.value } = lists;
    info(`服务端好友: ${textOf(friends)}, 黑名单: ${textOf(blocked)}`);
    let now: Lists = { friends, blocked };
    for (const [userId, news] of circle.news) {
      const before = now;
      now = changed(now, userId, news);
      const isOld = isSame(now.friends, before.friends) && isSame(now.blocked, before.blocked);
      if (isOld) circle.news.delete(userId);
    }
    this.change(now, true);
  }

  private async askAgain(circle: Circle): Promise<void> {
    await circle.retries.next();
    if (circle === this.circle.value && !circle.isCurrent) await this.fetch(circle);
  }
}

async function store(friends: Ids, blocked: Ids): Promise<void> {
  const preferences = await learnerStore();
  void preferences.setStringList(friendKey, friends);
  void preferences.setStringList(blackKey, blocked);
}

async function restore(circle: Circle): Promise<void> {
  const preferences = await learnerStore();
  const friends = preferences.getStringList(friendKey);
  if (!friends || circle.isKnown) return;
  const blocked = preferences.getStringList(blackKey) ?? [];
  circle.isKnown = true;
  circle.friends.value = friends;
  circle.blocked.value = blocked;
  info(`本地好友: ${textOf(friends)}, 黑名单: ${textOf(blocked)}`);
}

function changed({ friends, blocked }: Lists, id: string, { isFriend, isBlocked }: News): Lists {
  const put = (ids: Ids, isIn: boolean | undefined) => {
    if (isIn === undefined || isIn === ids.includes(id)) return ids;
    return isIn ? [...ids, id] : ids.filter((other) => other !== id);
  };
  return { friends: put(friends, isFriend), blocked: put(blocked, isBlocked) };
}

function isSame(ids: Ids, others: Ids): boolean {
  const known = new Set(others);
  return ids.length === others.length && ids.every((id) => known.has(id));
}
