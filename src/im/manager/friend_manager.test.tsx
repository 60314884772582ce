import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { learnerStore } from "@/common/util/learner";
import { FriendManager } from "@/im/manager/friend_manager";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listRoute = "GET /qz_rtc/v1/friend";
const account = UserAccountManager.instance;
const manager = FriendManager.instance;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  if (!account.loginStatusReady.isCompleted) {
    manager.listenAccountState();
    account.initUserAccount();
  }
  await account.loginStatusReady.promise;
  await account.logout();
});

const reply = (friends: unknown, black_list: unknown = []) => ({
  body: { code: 0, data: { friends, black_list } },
});
const cards = (...ids: number[]) => ids.map((user_id) => ({ user_id }));
const friendsAmong = (...ids: string[]) => ids.filter((id) => manager.isFriend(id));

async function stored() {
  const store = await learnerStore();
  return ["qz_friend_list", "qz_black_list"].map((list) => store.getStringList(list));
}

/** Answers whether the friends are known then. */
async function signIn(): Promise<boolean> {
  await account.oneKeyLogin();
  return manager.areKnown();
}

test("the lists of the last time count until the service answers", async () => {
  phone.respond(listRoute, reply([...cards(3, 4), { nick_name: "nobody" }], cards(5)));
  expect(await signIn()).toBe(true);
  expect(friendsAmong("3", "4", "5")).toEqual(["3", "4"]);
  await expect.poll(stored).toEqual([["3", "4"], ["5"]]);
  await account.logout();
  expect(friendsAmong("3", "4")).toEqual([]);

  const answer = new Completer<ReturnType<typeof reply>>();
  phone.respond(listRoute, () => answer.promise);
  let changes = 0;
  const following = manager.changed.listen(() => changes++);
  expect(await signIn()).toBe(true);
  expect([friendsAmong("3", "4"), manager.isInBlackList("5")]).toEqual([["3", "4"], true]);
  answer.complete(reply(cards(4, 6)));
  await expect.poll(() => friendsAmong("3", "4", "6")).toEqual(["4", "6"]);
  expect(changes).toBe(1);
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
});

test.each([
  ["a failure", { status: 500 }],
  ["a reply without friends", { body: { code: 0, data: { black_list: [] } } }],
])("%s is not taken for “no friends”, and they are asked for again", async (_, failure) => {
  const answerAgain = phone.respond(listRoute, failure);
  expect(await signIn()).toBe(false);
  manager.updateFriendship("9", true);
  expect(await stored()).toEqual([undefined, undefined]);
  answerAgain();
  phone.respond(listRoute, reply(cards(3)));
  expect(await manager.areKnown()).toBe(true);
  expect(friendsAmong("3")).toEqual(["3"]);
  const { length } = phone.requests;
  await manager.areKnown();
  expect(phone.requests).toHaveLength(length);

  phone.respond(listRoute, failure);
  await manager.refresh();
  expect(friendsAmong("3")).toEqual(["3"]);
});

test("friends that were missing for want of a network come with it", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await account.oneKeyLogin();
  await manager.areKnown();
  phone.network("none");
  await manager.refresh();
  phone.respond(listRoute, reply(cards(3, 4)));
  phone.network("wifi");
  await expect.poll(() => friendsAmong("3", "4")).toEqual(["3", "4"]);

  const failure = new Completer<{ status: number }>();
  phone.respond(listRoute, () => failure.promise);
  void manager.refresh();
  phone.respond(listRoute, reply(cards(3, 4, 5)));
  const connected = new Completer();
  const following = ReachabilityPlugin.instance.whenConnected(() => connected.complete());
  phone.network("mobile");
  await connected.promise;
  following.cancel();
  failure.complete({ status: 500 });
  await expect.poll(() => friendsAmong("3", "4", "5")).toEqual(["3", "4", "5"]);
});

test("a list that is behind takes nobody away whom the learner has just accepted or unblocked", async () => {
  phone.respond(listRoute, reply(cards(3), cards(5)));
  await signIn();
  phone.respond("POST /qz_rtc/v1/friend_invite", { body: { code: 0 } });
  phone.respond("POST /qz_rtc/v1/del_black_list", { body: { code: 0 } });
  await manager.acceptFriendRequest("8");
  await manager.unblockFriend("5");
  await manager.refresh();
  expect([friendsAmong("3", "8"), manager.isInBlackList("5")]).toEqual([["3", "8"], false]);
  phone.respond(listRoute, reply(cards(3, 8)));
  await manager.refresh();
  // Who has been in the list goes with it.
  phone.respond(listRoute, reply(cards(3)));
  await manager.refresh();
  expect(friendsAmong("3", "8")).toEqual(["3"]);
});

test("a friendship that somebody tells of is found though the list is a moment behind", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  const told = manager.hasBecomeFriend("8");
  await expect
    .poll(() => phone.requests.filter(({ path }) => path.endsWith("/friend")))
    .toHaveLength(2);
  expect(friendsAmong("8")).toEqual([]);
  phone.respond(listRoute, reply(cards(3, 8)));
  expect([await told, friendsAmong("8")]).toEqual([true, ["8"]]);
});

test("an acceptance whose answer is lost is found out, at once or when the service has done it", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  phone.respond("POST /qz_rtc/v1/friend_invite", { status: 504 });
  phone.respond(listRoute, reply(cards(3, 8)));
  expect(await manager.acceptFriendRequest("8")).toBeNull();
  expect(await manager.acceptFriendRequest("9")).toBe("网络请求错误");
  phone.respond(listRoute, reply(cards(3, 8, 9)));
  await expect.poll(() => friendsAmong("8", "9")).toEqual(["8", "9"]);
});

test("an acceptance whose answer never comes shows once the lists tell of it", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  phone.respond("POST /qz_rtc/v1/friend_invite", () => new Promise(() => {}));
  phone.respond(listRoute, reply(cards(3, 8)));
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const accepted = manager.acceptFriendRequest("8");
  await vi.advanceTimersByTimeAsync(6000);
  expect([await accepted, friendsAmong("8")]).toEqual([null, ["8"]]);
});

test("who is blocked is no friend, also after the end of that", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  phone.respond(listRoute, { status: 500 });
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 7, msg: "太频繁了" } });
  expect([await manager.blockFriend("3"), friendsAmong("3")]).toEqual([false, ["3"]]);
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 0 } });
  expect(await manager.blockFriend("3")).toBe(true);
  expect([friendsAmong("3"), manager.isInBlackList("3")]).toEqual([[], true]);
  expect(await stored()).toEqual([[], ["3"]]);
  phone.respond("POST /qz_rtc/v1/del_black_list", { body: { code: 0 } });
  expect(await manager.unblockFriend("3")).toBe(true);
  expect([friendsAmong("3"), manager.isInBlackList("3")]).toEqual([[], false]);
});

test("a refused request says why", async () => {
  await signIn();
  phone.respond("POST /qz_rtc/v1/friend", { body: { code: 7, msg: "对方不接受好友申请" } });
  expect(await manager.requestToAddFriend("8")).toBe("对方不接受好友申请");
  phone.network("none");
  expect(await manager.acceptFriendRequest("8")).toBe("网络请求错误");
  expect(friendsAmong("8")).toEqual([]);
});

test("what is answered after the account has changed changes nobody's friends", async () => {
  phone.respond(listRoute, reply(cards(3)));
  await signIn();
  const answer = new Completer<{ body: object }>();
  phone.respond("POST /qz_rtc/v1/friend_invite", () => answer.promise);
  const accepted = manager.acceptFriendRequest("8");
  await account.logout();
  answer.complete({ body: { code: 0 } });
  expect([await accepted, friendsAmong("3", "8")]).toEqual([null, []]);
});
