import { beforeEach, expect, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { FriendManager } from "@/im/manager/friend_manager";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listRoute = "GET /qz_rtc/v1/friend";
const account = UserAccountManager.instance;
const manager = FriendManager.instance;
const told: unknown[] = [];
let phone: Phone;
let preferences: Preferences;
let isFollowing = false;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  preferences = await Preferences.instance();
  preferences.clear();
  if (!isFollowing) {
    isFollowing = true;
    manager.listenAccountState();
    const center = NotificationCenter.instance;
    center.addObserverWithName(told, "friendshipChanged", ({ data }) => told.push(data));
    account.initUserAccount();
  }
  await account.loginStatusReady.promise;
  await account.logout();
  manager.loadCompleter = undefined;
  told.length = 0;
});

const reply = (friends: unknown, black_list: unknown = []) => ({
  body: { code: 0, data: { friends, black_list } },
});
const cards = (...ids: number[]) => ids.map((user_id) => ({ user_id }));
const friendsAmong = (...ids: string[]) => ids.filter((id) => manager.isFriend(id));
const stored = (list: string) => preferences.getStringList(`${list}_${account.user?.userId}`);

async function signIn() {
  await account.oneKeyLogin();
  await vi.waitUntil(() => manager.loadCompleter);
  await manager.loadCompleter?.promise;
}

test("the lists of the last time count until the service answers", async () => {
  phone.respond(listRoute, reply([...cards(3, 4), { nick_name: "nobody" }], cards(5)));
  await signIn();
  expect(friendsAmong("3", "4", "5")).toEqual(["3", "4"]);
  expect([stored("qz_friend_list"), stored("qz_black_list")]).toEqual([["3", "4"], ["5"]]);
  await account.logout();
  await expect.poll(() => friendsAmong("3", "4")).toEqual([]);

  const answer = new Completer<ReturnType<typeof reply>>();
  phone.respond(listRoute, () => answer.promise);
  let corrections = 0;
  const following = manager.corrected.listen(() => corrections++);
  await signIn();
  expect([friendsAmong("3", "4"), manager.isInBlackList("5")]).toEqual([["3", "4"], true]);
  answer.complete(reply(cards(4, 6)));
  await expect.poll(() => friendsAmong("3", "4", "6")).toEqual(["4", "6"]);
  expect(corrections).toBe(1);
  following.cancel();
});

test("a friendship that begins while the lists are under way is not lost", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  const answer = new Completer<ReturnType<typeof reply>>();
  phone.respond(listRoute, () => answer.promise);
  phone.respond("POST /qz_rtc/v1/friend_invite", { body: { code: 0 } });
  expect(await manager.acceptFriendRequest("8")).toBeNull();
  manager.updateFriendship("9", true);
  phone.respond(listRoute, reply(cards(3, 8, 9, 10)));
  answer.complete(reply(cards(3, 8)));
  await expect.poll(() => friendsAmong("3", "8", "9", "10")).toEqual(["3", "8", "9", "10"]);
  expect(told).toEqual(["8", "9"]);
});

test("a failed request is made again when the learner asks for it", async () => {
  phone.respond(listRoute, { status: 500 });
  await signIn();
  phone.respond(listRoute, reply(cards(3)));
  manager.retryFailedLoad();
  await manager.loadCompleter?.promise;
  expect(friendsAmong("3")).toEqual(["3"]);
  const requests = phone.requests.length;
  manager.retryFailedLoad();
  expect(phone.requests).toHaveLength(requests);
});

test("who is blocked is no friend, also after the end of that", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  phone.respond(listRoute, { status: 500 });
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 7, msg: "太频繁了" } });
  expect([await manager.blockFriend("3"), friendsAmong("3")]).toEqual([false, ["3"]]);
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 0 } });
  expect(await manager.blockFriend("3")).toBe(true);
  expect([friendsAmong("3"), manager.isInBlackList("3"), told]).toEqual([[], true, ["3"]]);
  expect([stored("qz_friend_list"), stored("qz_black_list")]).toEqual([[], ["3"]]);
  phone.respond("POST /qz_rtc/v1/del_black_list", { body: { code: 0 } });
  expect(await manager.unblockFriend("3")).toBe(true);
  expect([friendsAmong("3"), manager.isInBlackList("3"), told]).toEqual([[], false, ["3"]]);
});

test("a refused request says why", async () => {
  await signIn();
  phone.respond("POST /qz_rtc/v1/friend", { body: { code: 7, msg: "对方不接受好友申请" } });
  expect(await manager.requestToAddFriend("8")).toBe("对方不接受好友申请");
  phone.network("none");
  expect(await manager.acceptFriendRequest("8")).toBe("网络请求错误");
  expect([friendsAmong("8"), told]).toEqual([[], []]);
});

test("what is answered after the account has changed changes nobody's friends", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  const answer = new Completer<{ body: object }>();
  phone.respond("POST /qz_rtc/v1/friend_invite", () => answer.promise);
  const accepted = manager.acceptFriendRequest("8");
  await account.logout();
  answer.complete({ body: { code: 0 } });
  expect([await accepted, friendsAmong("3", "8"), told]).toEqual([null, [], []]);
});
