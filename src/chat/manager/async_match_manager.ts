import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { User } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { advancedGet, advancedPost, post } from "@/common/util/http_util";
import {
  checkAccountIsBlocked,
  checkLoginAndProfile,
  checkUserIsMinorWithDialog,
} from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { openPage } from "@/common/util/push_page_route";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { FriendInfo } from "@/im/model/friend_info";
import { MessageType } from "@/im/model/message_type";
import { IMEventUtils } from "@/im/utils/im_event_utils";
import { getSenderIdFromConversationId } from "@/im/utils/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { pages } from "@/pages";
import { asList, asText, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

const batchSize = 10;
const retryPause = 500;
const observePause = 3000;
const historyLength = 50;
const fewCards = 5;

const log = (text: string) => void Alog.info("async_match", text);

/** People to talk to: who is next, and what the learner thinks of them. */
export class AsyncMatchManager {
  pageStatus: PageStatus = "loading";
  /** The first one lies on top. */
  cardList: readonly FriendInfo[] = [];
  private swipedIds: readonly string[] = [];
  private lastUser: User | null = null;
  private isLoading = false;
  private isDisposed = false;
  private retry: Timer | undefined;
  private readonly observing: Timer;
  private readonly stopListening: () => void;

  constructor(private readonly onChanged: () => void) {
    this.observing = Timer.once(observePause, () => this.observeAccount());
    this.stopListening = IMManager.instance.addMessageListener((messages) => {
      for (const message of messages) this.dropNewFriend(message);
    });
  }

  dispose(): void {
    this.isDisposed = true;
    this.observing.cancel();
    this.retry?.cancel();
    this.stopListening();
    NotificationCenter.instance.removeObserver(this);
  }

  private observeAccount(): void {
    const account = UserAccountManager.instance;
    this.lastUser = account.user;
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "loginStatusChange", () => {
      void this.loadData({ clear: true });
      this.lastUser = account.user;
    });
    center.addObserverWithName(this, "accountInfoChange", ({ data }) => {
      const user = data instanceof User ? data : account.user;
      const isOther = user?.preferGender !== this.lastUser?.preferGender;
      this.lastUser = user;
      if (isOther) void this.loadData({ clear: true });
    });
  }

  private dropNewFriend({ msgType, conversationId = "" }: Message): void {
    if (msgType !== MessageType.friendAccepted) return;
    const friend = getSenderIdFromConversationId(conversationId, IMClient.userId);
    if (!this.cardList.some(({ userId }) => userId === friend)) return;
    this.cardList = this.cardList.filter(({ userId }) => userId !== friend);
    this.onChanged();
  }

  /** A load that is under way is not joined by another one. */
  readonly loadData = async ({ clear = false, retryTime = 3 } = {}): Promise<void> => {
    if (this.isLoading || this.isDisposed) return;
    this.isLoading = true;
    this.setStatus("loading");
    const read = ({ users }: JsonMap) => asList(users, FriendInfo.fromJson) ?? [];
    const fail = () => {
      this.isLoading = false;
      if (retryTime === 0) return this.setStatus("error");
      const again = () => void this.loadData({ clear, retryTime: retryTime - 1 });
      this.retry = Timer.once(retryPause, again);
    };
    const take = (users: FriendInfo[]) => {
      if (users.length === 0) return fail();
      this.isLoading = false;
      if (clear) this.cardList = [];
      this.add(users);
      this.setStatus("success");
    };
    const params = { count: batchSize };
    await advancedGet("/qz_rtc/v1/user_list", read, take, { params, onFailure: fail });
  };

  private add(users: readonly FriendInfo[]): void {
    log(`loadData ${users.length} ${idsOf(users)}`);
    for (const { userId, onlineStatus } of users) {
      UserInfoManager.instance.addUserStatus(userId, onlineStatus);
    }
    const unique = new Map(users.map((user) => [user.userId, user]));
    let added = [...unique.values()].filter(
      ({ userId }) => !FriendManager.instance.isFriend(userId),
    );
    if (this.cardList.length > 0) {
      const known = new Set([...this.cardList.map(({ userId }) => userId), ...this.swipedIds]);
      added = added.filter(({ userId }) => !known.has(userId));
      log(`去重后 ${idsOf(added)}`);
    }
    if (added.length > 0) {
      const lines = added.map(({ nickName, pictures: [first] }) => `${nickName} ${first}`);
      log(`首张图片\n${lines.join("\n")}`);
    }
    this.cardList = [...this.cardList, ...added];
  }

  private setStatus(status: PageStatus): void {
    this.pageStatus = status;
    if (!this.isDisposed) this.onChanged();
  }

  /** The card has left the deck. */
  remove(friend: FriendInfo): void {
    this.cardList = this.cardList.filter((each) => each !== friend);
    this.swipedIds = [...this.swipedIds, friend.userId].slice(-historyLength);
    if (this.cardList.length < fewCards) void this.loadData();
  }

  /** `fromDetail` says whether a button of the profile was tapped, or one below the deck. */
  likeOrDislike(
    friend: FriendInfo,
    isLike: boolean,
    { fromDetail }: { fromDetail?: boolean | undefined } = {},
  ): void {
    const source = fromDetail ? "detail_page" : "tab";
    const way = fromDetail === undefined ? "slide_" : "click_";
    onQZEvent("look_for_friends", {
      extMap: {
        source,
        action: way + (isLike ? "like" : "dislike"),
        user_type: friend.userType,
        user_name: friend.nickName,
        userID: friend.userId,
      },
    });
    if (isLike) like(friend, source);
    else dislike(friend);
  }

  /** Whether the learner may choose at all; if not, she has been told why. */
  async checkUserStatus(): Promise<boolean> {
    if (checkAccountIsBlocked()) return false;
    const gate = await checkLoginAndProfile({ enterFrom: "spoken_English" });
    if (gate.loginPassed && gate.profilePassed) return !checkUserIsMinorWithDialog();
    QZToast.showToast(`请${gate.loginPassed ? "完善资料" : "登录"}后使用`);
    return false;
  }
}

const idsOf = (users: readonly FriendInfo[]) => textOf(users.map(({ userId }) => userId));

function like(friend: FriendInfo, source: string): void {
  const { userId } = friend;
  log(`like ${userId} request`);
  const learner = UserAccountManager.instance.user?.userId;
  const take = (data: JsonMap) => {
    log(`like ${userId} ${textOf(data)}`);
    // Another learner may have signed in meanwhile.
    if (data.is_liked !== true || learner !== UserAccountManager.instance.user?.userId) return;
    onQZEvent("match", { extMap: { source, user_type: friend.userType } });
    friend.targetUserId = asText(data.target_user) ?? `12:${userId}`;
    FriendManager.instance.updateFriendship(userId, true);
    UserInfoManager.instance.addUserInfo(friend);
    IMEventUtils.onNewFriendEvent({ source: "match", isAcceptor: true, userInfo: friend });
    void openPage(pages.AsyncMatchSuccess({ friendInfo: friend }), { fromBottom: true });
  };
  const read = (data: JsonMap) => data;
  const params = { target_user_id: userId };
  void advancedPost("/qz_rtc/v1/like", read, take, { params });
}

function dislike({ userId }: FriendInfo): void {
  log(`dislike ${userId} request`);
  const take = (reply: unknown) => log(`dislike ${userId} ${textOf(reply)}`);
  void post("/qz_rtc/v1/dislike", take, { params: { target_user_id: userId } });
}
