import { beforeEach, expect, test, vi } from "vitest";
import { deviceChannel } from "@/channels/device";
import { imChannel, imMessages } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { homeKey } from "@/common/util/home_key";
import { ConversationListManager, ManagerStatus } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { Message } from "@/packages/zr_im/model/im_message";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const requests = "1363021547705341";
let phone: Phone;
let manager: ConversationListManager;
let self = "";
/** What the host has, by partner. */
let host: Record<string, object> = {};
const badges: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  const preferences = await Preferences.instance();
  preferences.clear();
  await preferences.setBool("qz_settings_first_installation", false);
  badges.length = 0;
  host = { 7: {}, 8: {} };
  homeKey.bind({ setBadge: (badge: object) => badges.push(badge) } as never);
  phone.answer(imChannel.name, "getAllConversations", () => JSON.stringify(recordsOf(host)));
  phone.answer(imChannel.name, "getConversations", ({ conversationIds: [id] }) =>
    JSON.stringify(recordsOf(host).filter((each) => each.conversationId === id)),
  );
  answerFriends(7, 8);
  if (!manager) {
    IMManager.instance.listenAccountState();
    FriendManager.instance.listenAccountState();
    manager = ConversationListManager.instance;
    manager.listenIMAccountState();
    account.initUserAccount();
  }
  await account.loginStatusReady.promise;
  await account.oneKeyLogin();
  self = account.user?.userId ?? "";
  await vi.waitUntil(() => manager.status.value === ManagerStatus.finished && shown().length === 2);
});

const idOf = (partner: number | string) => `0:1:${partner}:${self}`;
const partnerOf = (id = "") => id.split(":")[2];
const shown = () => manager.allConversationList.value.map((each) => partnerOf(each.conversationId));
const callsOf = (method: string) => phone.calls.filter((call) => call.method === method).length;

function recordsOf(partners: Record<string, object>) {
  const records = Object.entries(partners).map(([partner, fields]) => ({
    ...{ conversationId: idOf(partner), conversationType: 1, unreadCount: 0, updatedTime: 100 },
    ...fields,
  }));
  return records.sort((a, b) => b.updatedTime - a.updatedTime);
}

function answerFriends(...ids: number[]) {
  const friends = ids.map((user_id) => ({ user_id }));
  return phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data: { friends } } });
}

function messageOf(partner: number | string, fields: object = {}) {
  const message = { conversationId: idOf(partner), conversationType: 1, sender: Number(partner) };
  return { ...message, msgType: 10001, msgId: 5, createdAt: 200, ...fields };
}

const push = (...messages: object[]) => phone.call(imMessages.name, "", JSON.stringify(messages));

test("the list holds chats with friends and the service's own, and is emptied by a sign-out", async () => {
  host = { 9: {}, 7: {}, [requests]: {}, "1556548600466384": {} };
  await manager.loadConversationList({ forceUpdate: true });
  expect(shown()).toEqual(["7", requests]);
  await account.logout();
  await expect.poll(shown).toEqual([]);
  expect(manager.status.value).toBe(ManagerStatus.initial);
});

test("new messages bring their chats to the top, also those that the host does not know yet", async () => {
  host[8] = { updatedTime: 300, unreadCount: 2 };
  await push(messageOf(8), messageOf(8, { createdAt: 300 }), messageOf(9), messageOf(7));
  await expect.poll(shown).toEqual(["8", "7"]);
  await expect.poll(() => manager.displayUnreadCount.value).toBe(2);
  expect(callsOf("getConversations")).toBe(2);

  phone.answer(imChannel.name, "getConversations", () => {
    throw { code: "im" };
  });
  await push(messageOf(requests, { msgType: 20004, createdAt: 400 }));
  await expect.poll(shown).toEqual([requests, "8", "7"]);
});

test("a text shows in the list though its writer has answered a call right after it", async () => {
  host[8] = { updatedTime: 300, unreadCount: 1 };
  await push(messageOf(8), messageOf(8, { msgType: 20003, msgId: 6, createdAt: 300 }));
  await expect.poll(shown).toEqual(["8", "7"]);
  await expect.poll(() => manager.displayUnreadCount.value).toBe(1);
});

test("a new friend's chat comes with her, whoever liked first, and goes with her", async () => {
  host = { ...host, 9: { updatedTime: 300 }, 10: { updatedTime: 400 } };
  answerFriends(7, 8, 9);
  await push(messageOf(9, { msgType: 20014, sender: Number(self) }));
  await expect.poll(shown).toEqual(["9", "7", "8"]);
  answerFriends(7, 8, 9, 10);
  await push(messageOf(10, { msgType: 30004 }));
  await expect.poll(shown).toEqual(["10", "9", "7", "8"]);
  await push(messageOf(10, { msgType: 20015 }));
  await expect.poll(shown).toEqual(["9", "7", "8"]);
  expect(FriendManager.instance.isFriend("10")).toBe(false);
});

test("who has asked the learner is a friend with a chat once the learner asks her as well", async () => {
  host[9] = { updatedTime: 300 };
  answerFriends(7, 8, 9);
  await push(messageOf(9, { msgType: 30004, sender: Number(self) }));
  await expect.poll(shown).toEqual(["9", "7", "8"]);
});

test("who was blocked is a friend with a chat once she accepts the learner's request", async () => {
  const answer = (friends: number[], blocked: number[]) => {
    const [cards, black_list] = [friends, blocked].map((ids) =>
      ids.map((user_id) => ({ user_id })),
    );
    phone.respond("GET /qz_rtc/v1/friend", {
      body: { code: 0, data: { friends: cards, black_list } },
    });
  };
  answer([7], [8]);
  await FriendManager.instance.refresh();
  await expect.poll(shown).toEqual(["7"]);
  answer([7, 8], []);
  await push(messageOf(8, { msgType: 30004 }));
  await expect.poll(shown).toEqual(["7", "8"]);
  expect(FriendManager.instance.isInBlackList("8")).toBe(false);
});

test("who has just been blocked stays so, though she says that she has become a friend", async () => {
  // The service's lists are a moment behind.
  const friends = [7, 8].map((user_id) => ({ user_id }));
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data: { friends, black_list: [] } } });
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 0 } });
  expect(await FriendManager.instance.blockFriend("8")).toBe(true);
  await expect.poll(shown).toEqual(["7"]);
  const count = () => phone.requests.filter(({ path }) => path === "/qz_rtc/v1/friend").length;
  const before = count();
  await push(messageOf(8, { msgType: 30004 }));
  await expect.poll(count).toBeGreaterThan(before);
  await FriendManager.instance.refresh();
  expect(FriendManager.instance.isInBlackList("8")).toBe(true);
  expect(shown()).toEqual(["7"]);
});

test("a friendship whose end the service tells of takes the friend's chat with it, not the notices", async () => {
  const notices = "111055423425";
  host = { ...host, [notices]: {} };
  phone.answer(imChannel.name, "deleteConversation", ({ conversationId }) => {
    delete host[partnerOf(conversationId) ?? ""];
    return true;
  });
  await manager.loadConversationList({ forceUpdate: true });
  await push(messageOf(notices, { msgType: 20015, ext: { from_user: "8" } }));
  await expect.poll(shown).toEqual(["7", notices]);
  expect(Object.keys(host)).toEqual(["7", notices]);
  expect(FriendManager.instance.isFriend("8")).toBe(false);
});

test("who only says that she is a friend is none", async () => {
  host[9] = { updatedTime: 300 };
  await push(messageOf(9, { msgType: 20014 }), messageOf(9, { msgType: 30004 }));
  await push(messageOf(7));
  await vi.waitUntil(() => callsOf("getConversations") > 0);
  expect([shown(), FriendManager.instance.isFriend("9")]).toEqual([["7", "8"], false]);
});

test("a friend of whom the service could not tell at first has her chat a moment later", async () => {
  host[9] = { updatedTime: 300 };
  phone.respond("GET /qz_rtc/v1/friend", { status: 500 });
  await push(messageOf(9, { msgType: 20014 }));
  await FriendManager.instance.refresh();
  expect(shown()).toEqual(["7", "8"]);
  answerFriends(7, 8, 9);
  await expect.poll(shown).toEqual(["9", "7", "8"]);
});

test("the badges count each who asks once, and a new friend only as a dot", async () => {
  const asked = ["7", "7", "8", "7", "9"].map((from_user) => ({ ext: { from_user } }));
  phone.answer(imChannel.name, "getInitMessages", JSON.stringify(asked));
  const newFriend = { unreadCount: 1, lastMessage: { msgType: 20014 } };
  host = { 7: newFriend, [requests]: { unreadCount: 4 } };
  await manager.loadConversationList({ forceUpdate: true });
  const iconBadge = () =>
    phone.calls.findLast(({ channel, method }) => {
      return channel === deviceChannel.name && method === "setAppBadgeNumber";
    })?.args;
  expect(manager.getConversationUnreadCount(idOf(requests))).toBe(2);
  expect([badges.at(-1), iconBadge()]).toEqual([{ tabIndex: 3, badgeCount: 2 }, { number: 2 }]);
  expect(manager.unreadCountBeside(idOf(requests))).toBe(-1);

  await manager.deleteConversation(idOf(requests));
  expect([badges.at(-1), iconBadge()]).toEqual([{ tabIndex: 3, badgeCount: -1 }, { number: 0 }]);
});

test("the badge of those who ask comes though the messenger does not have them at first", async () => {
  let page = "[]";
  phone.answer(imChannel.name, "getInitMessages", () => page);
  host = { [requests]: { unreadCount: 1 } };
  await manager.loadConversationList({ forceUpdate: true });
  expect(manager.displayUnreadCount.value).toBe(0);
  page = JSON.stringify([{ ext: { from_user: "7" } }]);
  await expect.poll(() => manager.displayUnreadCount.value).toBe(1);
});

test("what is read or deleted during a load does not come back with it", async () => {
  host = { 7: { unreadCount: 3 }, 8: {} };
  await manager.loadConversationList({ forceUpdate: true });
  const old = JSON.stringify(recordsOf(host));
  const answer = new Completer<string>();
  phone.answer(imChannel.name, "getAllConversations", () => answer.promise);
  phone.answer(imChannel.name, "deleteConversation", () => answer.promise.then(() => true));
  const load = manager.loadConversationList({ forceUpdate: true });
  const read = manager.markConversationAsRead(idOf(7));
  const deleted = manager.deleteConversation(idOf(8));
  expect(shown()).toEqual(["7"]);
  answer.complete(old);
  await Promise.all([load, read, deleted]);
  expect([shown(), manager.displayUnreadCount.value]).toEqual([["7"], 0]);
});

test("a count that ends late does not bring back what has been read since", async () => {
  host = { 7: {}, [requests]: { unreadCount: 2 } };
  const page = JSON.stringify([{ ext: { from_user: "7" } }]);
  phone.answer(imChannel.name, "getInitMessages", page);
  await manager.loadConversationList({ forceUpdate: true });
  expect(manager.displayUnreadCount.value).toBe(1);
  const answer = new Completer<string>();
  phone.answer(imChannel.name, "getInitMessages", () => answer.promise);
  await push(messageOf(requests, { msgType: 20004 }));
  await vi.waitUntil(() => callsOf("getInitMessages") === 2);
  await manager.markConversationAsRead(idOf(requests));
  const published = badges.length;
  answer.complete(page);
  await push(messageOf(7));
  await vi.waitUntil(() => badges.length > published);
  expect(badges.slice(published)).toEqual([{ tabIndex: 3, badgeCount: 0 }]);
});

test("of a burst of messages the service hears little, and who has asked is not looked up again", async () => {
  const asked = JSON.stringify([{ ext: { from_user: "9" } }]);
  phone.answer(imChannel.name, "getInitMessages", asked);
  host = { 7: { unreadCount: 1 }, [requests]: { unreadCount: 1 } };
  await manager.loadConversationList({ forceUpdate: true });
  phone.requests.length = phone.calls.length = 0;
  for (let count = 0; count < 20; count++) await push(messageOf(7));
  await vi.waitUntil(() => callsOf("getConversations") === 20);
  host = { 7: { unreadCount: 2 }, [requests]: { unreadCount: 1 } };
  await push(messageOf(7));
  await expect.poll(() => manager.displayUnreadCount.value).toBe(3);
  const told = phone.requests.filter(({ path }) => path === "/qz_rtc/v1/commit_unread");
  expect(told.map(({ body }) => body)).toEqual([{ count: "3" }]);
  expect(callsOf("getInitMessages")).toBe(0);
});

test.each([
  ["fails", () => Promise.reject({ code: "im" })],
  ["cannot be read", () => "{}"],
])("a load that %s keeps the list, and the next request loads again", async (_, answer) => {
  const answerAgain = phone.answer(imChannel.name, "getAllConversations", answer);
  await manager.loadConversationList({ forceUpdate: true });
  expect([shown(), manager.status.value]).toEqual([["7", "8"], ManagerStatus.finished]);
  answerAgain();
  phone.answer(imChannel.name, "getAllConversations", () => JSON.stringify(recordsOf({ 7: {} })));
  await manager.loadConversationList();
  await manager.loadConversationList();
  expect([shown(), callsOf("getAllConversations")]).toEqual([["7"], 3]);
});

test("a list that could not be had comes by itself, and the badge with it", async () => {
  const answerAgain = phone.answer(imChannel.name, "getAllConversations", () => "{}");
  await manager.loadConversationList({ forceUpdate: true });
  host = { 7: { unreadCount: 3 } };
  answerAgain();
  phone.answer(imChannel.name, "getAllConversations", () => JSON.stringify(recordsOf(host)));
  await expect.poll(() => manager.displayUnreadCount.value).toBe(3);
});

test("nobody sees the chats of the one who was signed in before", async () => {
  const answer = new Completer<string>();
  phone.answer(imChannel.name, "getAllConversations", () => answer.promise);
  const load = manager.loadConversationList({ forceUpdate: true });
  await account.logout();
  await load;
  answer.complete(JSON.stringify(recordsOf({ [requests]: { unreadCount: 3 } })));
  await expect.poll(() => IMManager.instance.isLogin).toBe(true);
  expect([shown(), manager.displayUnreadCount.value]).toEqual([[], 0]);
});

test("the list follows the friends: whom the user blocks, and whom the service adds", async () => {
  phone.respond("POST /qz_rtc/v1/black_list", { body: { code: 0 } });
  answerFriends(7);
  expect(await FriendManager.instance.blockFriend("8")).toBe(true);
  await expect.poll(shown).toEqual(["7"]);
  host = { 7: {}, 9: {} };
  answerFriends(7, 9);
  expect(await FriendManager.instance.blockFriend("8")).toBe(true);
  await expect.poll(shown).toEqual(["7", "9"]);
});

test("a new friend's chat shows though her words come before the answer that makes her one", async () => {
  phone.respond("POST /qz_rtc/v1/friend_invite", async () => {
    host = { ...host, 9: {} };
    await push(messageOf(9));
    answerFriends(7, 8, 9);
    return { body: { code: 0 } };
  });
  expect(await FriendManager.instance.acceptFriendRequest("9")).toBeNull();
  await expect.poll(shown).toContain("9");
});

test.each([
  [2, "5", 0],
  [1, "4", 0],
  [1, "5", 1],
])("of %i unread messages the one with the id %s marks %i chats as read", async (...args) => {
  const [unreadCount, msgId, marked] = args;
  host = { 7: { unreadCount, lastMessage: { msgId: 5 } } };
  await manager.loadConversationList({ forceUpdate: true });
  manager.markMessageAsRead(new Message({ conversationId: idOf(7), msgId }));
  expect(callsOf("markConversationAsRead")).toBe(marked);
});
