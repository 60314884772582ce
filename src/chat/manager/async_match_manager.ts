import { MessageType } from "@/channels/service/messages";
import type { DataFrom } from "@/channels/service/route";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { ask, askFor, dataOf, get, post } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import {
  checkAccountIsBlocked,
  checkLoginAndProfile,
  checkUserIsMinorWithDialog,
} from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { FriendInfo } from "@/im/model/friend_info";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { getSenderIdFromConversationId } from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asList, asText } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const batchSize = 10;
const mostTries = 4;
const retryPause = 500;
const historyLength = 50;
const fewCards = 5;

const log = (text: string) => void Alog.info("async_match", text);

interface Listener {
  onChanged: () => void;
  /** Somebody whom the learner likes has liked her before. */
  onMatch: (friend: FriendInfo) => void;
}

/** People to talk to: who is next, and what the learner thinks of them. */
export class AsyncMatchManager {
  pageStatus: PageStatus = "loading";
  /** The first one lies on top. */
  cardList: readonly FriendInfo[] = [];
  private swipedIds: readonly string[] = [];
  /** The load that is under way. */
  private loading: object | undefined;
  private isHere = watchLearner();
  private wish = wishOfLearner();
  private readonly stopListening: () => void;

  constructor(private readonly listener: Listener) {
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "loginStatusChange", () => this.checkWish());
    events.addObserverWithName(this, "accountInfoChange", () => this.checkWish());
    this.stopListening = IMManager.instance.addMessageListener((messages) => {
      for (const message of messages) this.dropNewFriend(message);
    });
  }

  dispose(): void {
    this.loading = {};
    this.stopListening();
    NotificationCenter.instance.removeObserver(this);
  }

  /** Another learner gets other people, and so does one who has changed her wish. */
  private checkWish(): void {
    const wish = wishOfLearner();
    if (this.isHere() && wish === this.wish) return;
    this.isHere = watchLearner();
    this.wish = wish;
    void this.loadData({ clear: true });
  }

  private dropNewFriend({ msgType, conversationId = "" }: Message): void {
    if (msgType !== MessageType.friendAccepted) return;
    const friend = getSenderIdFromConversationId(conversationId, IMClient.userId);
    this.drop((userId) => userId === friend);
  }

  /** Who has just signed in has her friends still to come. */
  private async dropFriends(): Promise<void> {
    if (UserAccountManager.instance.isLogin) await FriendManager.instance.areKnown();
    this.drop(isFriend);
  }

  private drop(isGone: (userId: string) => boolean): void {
    const { length } = this.cardList;
    this.cardList = this.cardList.filter(({ userId }) => !isGone(userId));
    if (this.cardList.length < length) this.listener.onChanged();
  }

  /** Another load joins the one that is under way; with `clear` it takes its place. */
  async loadData({ clear = false } = {}): Promise<void> {
    if (this.loading && !clear) return;
    const loading = (this.loading = {});
    this.setStatus("loading");
    const read = ({ users }: DataFrom<"GET /qz_rtc/v1/user_list">) =>
      asList(users, FriendInfo.fromJson);
    for (let tries = 0; tries < mostTries; tries++) {
      if (tries > 0) await wait(retryPause);
      const users = await askFor(get, "/qz_rtc/v1/user_list", read, { count: batchSize });
      if (loading !== this.loading) return;
      if (typeof users === "string" || users.length === 0) continue;
      this.loading = undefined;
      if (clear) this.cardList = [];
      this.add(users);
      void this.dropFriends();
      return this.setStatus("success");
    }
    this.loading = undefined;
    // They were chosen for somebody else, or by another wish.
    if (clear) this.cardList = [];
    this.setStatus("error");
  }

  private add(users: readonly FriendInfo[]): void {
    log(`loadData ${users.length} ${idsOf(users)}`);
    for (const { userId, onlineStatus } of users) {
      UserInfoManager.instance.addUserStatus(userId, onlineStatus);
    }
    const unique = new Map(users.map((user) => [user.userId, user]));
    let added = [...unique.values()].filter(({ userId }) => !isFriend(userId));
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
    this.listener.onChanged();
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
    void this.send(friend, isLike, source);
  }

  /** The card has gone: what the learner thinks is sent until the service knows it. */
  private async send(friend: FriendInfo, isLike: boolean, source: string): Promise<void> {
    const { userId } = friend;
    const choice = isLike ? "like" : "dislike";
    const isHere = watchLearner();
    log(`${choice} ${userId} request`);
    const params = { target_user_id: userId };
    const reply = await sendUntilAnswered(() => ask(post, `/qz_rtc/v1/${choice}`, params), isHere);
    log(`${choice} ${userId} ${textOf(reply)}`);
    const data: DataFrom<"POST /qz_rtc/v1/like"> = reply ? dataOf(reply) : {};
    if (!isLike || data.is_liked !== true || !isHere()) return;
    onQZEvent("match", { extMap: { source, user_type: friend.userType } });
    friend.targetUserId = asText(data.target_user) ?? `12:${userId}`;
    FriendManager.instance.updateFriendship(userId, true);
    UserInfoManager.instance.addUserInfo(friend);
    IMEventUtils.onNewFriendEvent({ source: "match", isAcceptor: true, userInfo: friend });
    this.listener.onMatch(friend);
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

const isFriend = (userId: string) => FriendManager.instance.isFriend(userId);

const wishOfLearner = () => UserAccountManager.instance.user?.preferGender;
