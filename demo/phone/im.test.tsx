import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { imChannel, imEvents, imMessages } from "@/channels/im";
import { networkChannel } from "@/channels/network";
import { parseJson } from "@/toolkit/json";
import { accountOfPhone } from "../service/accounts";
import { letStrangerAsk } from "../service/partners";
import { store } from "../service/store";
import { type Phone, startPhone } from "./phone";

const learner = "12000001";
const emma = "10011";
const requests = "1363021547705341";

interface Message {
  conversationId: string;
  msgId: string | number;
  msgType: number;
  msgStatus: number;
  readStatus: number;
  sender: number;
  createdAt: number;
  content: string;
  uuid: string;
  ext: Record<string, string>;
}

interface Conversation {
  conversationId: string;
  unreadCount: number;
  lastMessage: Message;
}

let phone: Phone;
let pushed: Message[] = [];

async function signIn(user = learner): Promise<void> {
  localStorage.setItem("phone/signed_in_account", user);
  const { token } = await request("GET", "im_token");
  expect(await imChannel.invoke("login", { userId: user, token: String(token) })).toBe(true);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  pushed = [];
  imMessages.handle((text) => {
    pushed.push(...(parseJson(text) as Message[]));
    return "";
  });
  await signIn();
});

async function request(method: string, path: string, form: Record<string, string> = {}) {
  const reply = await networkChannel.invoke("send", {
    method,
    url: `https://api.mirelo.example/qz_rtc/v1/${path}`,
    headers: { "Content-Type": "application/x-www-form-urlencoded" },
    ...(method === "POST" && { body: new TextEncoder().encode(String(new URLSearchParams(form))) }),
  });
  const { code, msg, data } = JSON.parse(new TextDecoder().decode(reply?.body));
  return (code === 0 ? data : { msg }) as Record<string, unknown>;
}

const chatWith = (partner: string) => `0:1:${[partner, learner].sort().join(":")}`;
const read = async <T,>(answer: Promise<string | null>) => parseJson((await answer) ?? "") as T[];
const allChats = () => read<Conversation>(imChannel.invoke("getAllConversations"));
const newest = (partner: string) =>
  read<Message>(imChannel.invoke("getInitMessages", { conversationId: chatWith(partner) }));
const older = (partner: string) =>
  read<Message>(imChannel.invoke("getOlderMessages", { conversationId: chatWith(partner) }));
const unreadOf = async (partner: string) =>
  (await allChats()).find((chat) => chat.conversationId === chatWith(partner))?.unreadCount;
const write = (partner: string, text: string) =>
  imChannel.invoke("sendMessage", {
    conversationId: chatWith(partner),
    ...{ text, type: 10001, ext: null },
  });
const friends = async () => {
  const { friends: cards } = await request("GET", "friend");
  return (cards as { user_id: number }[]).map((card) => String(card.user_id));
};

test.each(["android", "ios"] as const)("a chat on %s comes page by page", async (platform) => {
  phone.platform = platform;
  const pages = [await newest(emma)];
  while (pages.at(-1)?.length) pages.push(await older(emma));
  expect(pages.length).toBeGreaterThan(2);
  const times = pages.flatMap((page) => {
    const ascending = platform === "ios" ? [...page].reverse() : page;
    return ascending.map((message) => message.createdAt);
  });
  expect(times).toEqual([...times].sort((a, b) => b - a));
  expect(new Set(times).size).toBeGreaterThan(20);
  expect(await newest(emma)).toEqual(pages[0]);
});

test("chats, what is unread and what could not be sent last over a restart", async () => {
  await imChannel.invoke("markConversationAsRead", { conversationId: chatWith(emma) });
  await imChannel.invoke("deleteConversation", { conversationId: chatWith("10001") });
  phone.network("none");
  expect(await write(emma, "Hello?")).toBe(false);
  const before = await allChats();
  expect(before[0]?.lastMessage).toMatchObject({ msgId: 0, msgStatus: 3 });
  await store.forget();
  phone = await startPhone({ frame: false });
  expect(await imChannel.invoke("isLogined")).toBe(false);
  await signIn();
  expect(await allChats()).toEqual(before);
  expect([await unreadOf(emma), await unreadOf("10001")]).toEqual([0, undefined]);

  await phone.im.say(emma, "Did you write?");
  const { uuid = "" } = before[0]?.lastMessage ?? {};
  expect(await imChannel.invoke("resendMessage", { conversationId: chatWith(emma), uuid })).toBe(
    true,
  );
  const [resent, other] = await newest(emma);
  expect(resent).toMatchObject({ uuid, msgStatus: 2 });
  expect(resent!.createdAt).toBeGreaterThanOrEqual(other!.createdAt);
});

test("nobody begins with an empty list", async () => {
  const newcomer = accountOfPhone("13900139001").id;
  await signIn(newcomer);
  const types = (await allChats()).map((chat) => [chat.lastMessage.msgType, chat.unreadCount]);
  expect(types).toEqual([
    [20004, 1],
    [10010, 1],
  ]);
  await signIn("90000001");
  expect(await allChats()).toHaveLength(1);
});

test("a partner reads, answers, and calls when she is asked to", async () => {
  await write(emma, "Call me, please");
  expect((await newest(emma))[0]?.readStatus).toBe(0);
  await expect.poll(() => pushed.map((message) => message.msgType)).toEqual([10001, 20001]);
  const [invitation, answer, question] = await newest(emma);
  expect(pushed).toEqual([answer, invitation]);
  expect(question).toMatchObject({ sender: Number(learner), readStatus: 1 });
  expect(invitation?.ext).toMatchObject({ from_user: emma, target_user: `12:${emma}`, scene: "1" });
  expect(invitation?.ext.room_id).toContain(emma);
});

test("somebody who asked becomes a friend, and both hear of it after the reply", async () => {
  await phone.im.request("10012");
  expect(pushed).toMatchObject([
    { conversationId: chatWith(requests), ext: { from_user: "10012" } },
  ]);
  expect(await request("POST", "friend_invite", { inviter: "10016" })).toEqual({
    msg: "好友申请已失效",
  });
  await request("POST", "friend_invite", { inviter: "10012" });
  expect(pushed).toHaveLength(1);
  await expect.poll(() => pushed).toHaveLength(3);
  expect(pushed.slice(1)).toMatchObject([
    { msgType: 30004, sender: Number(learner), conversationId: chatWith("10012") },
    { msgType: 10001, sender: 10012 },
  ]);
  expect(await friends()).toContain("10012");
});

test("who is asked becomes a friend, until she is blocked", async () => {
  await request("POST", "friend", { target_user_id: "10016" });
  expect(await friends()).not.toContain("10016");
  await expect.poll(() => pushed).toMatchObject([{ msgType: 30004, sender: 10016 }]);
  expect(await friends()).toContain("10016");
  await request("POST", "black_list", { target_user_id: "10016" });
  await expect.poll(() => pushed.at(-1)?.msgType).toBe(20015);
  expect(await friends()).not.toContain("10016");
  expect(await request("GET", "friend")).toMatchObject({ black_list: [{ user_id: 10016 }] });
  await request("POST", "del_black_list", { uid_list: "10016,10017" });
  expect(await request("GET", "friend")).toMatchObject({ black_list: [] });
});

test("a refused token is asked for anew, also after a restart", async () => {
  const token = `im-${learner}`;
  const asked = vi.fn<(event: unknown) => void>();
  const listening = imEvents.stream.listen(asked);
  phone.im.refuseToken();
  await expect.poll(() => asked.mock.calls).toEqual([[{ method: "im_event_token_invalid" }]]);
  listening.cancel();
  expect(await imChannel.invoke("renewToken", { token })).toBe(false);
  await store.forget();
  expect(await imChannel.invoke("login", { userId: learner, token })).toBe(false);
  await signIn();
});

test("a call waits until the app is shown, a text does not", async () => {
  phone.lifecycle("paused");
  await phone.im.invite(emma);
  await phone.im.say(emma, "Are you there?");
  await expect.poll(() => pushed.map((message) => message.msgType)).toEqual([10001]);
  phone.lifecycle("resumed");
  await expect.poll(() => pushed.map((message) => message.msgType)).toEqual([10001, 20001]);
});

test("a call that comes late for another account writes into nobody's chat", async () => {
  await signIn("90000001");
  await expect(write(emma, "for Emma only")).rejects.toThrow("somebody else's");
  await expect(newest(emma)).rejects.toThrow("somebody else's");
});

test("cards are found by plain and by encoded ids, with the state of the moment", async () => {
  await phone.im.online(emma, 2);
  const encoded = Number(emma).toString(36);
  const asked = { user_ids: [Number(emma), Number(requests), 5], encode_user_ids: [encoded] };
  const reply = await networkChannel.invoke("send", {
    method: "POST",
    url: "https://api.mirelo.example/qz_user/v1/users",
    headers: { "Content-Type": "application/json" },
    body: new TextEncoder().encode(JSON.stringify(asked)),
  });
  const { data } = JSON.parse(new TextDecoder().decode(reply?.body));
  const card = { nick_name: "Emma Wilson", online_status: 2 };
  expect(data.profiles).toMatchObject({ [emma]: card, [encoded]: card });
  expect(data.profiles[requests].nick_name).toBe("新的朋友");
  expect(Object.keys(data.profiles)).toHaveLength(3);
});

test("after some minutes somebody new asks, once the earlier requests have been seen", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const asked = async () => {
    letStrangerAsk(learner);
    await vi.advanceTimersByTimeAsync(180_000);
    return unreadOf(requests);
  };
  expect(await asked()).toBe(2);
  await imChannel.invoke("markConversationAsRead", { conversationId: chatWith(requests) });
  expect([await asked(), await asked()]).toEqual([1, 1]);
});

test("a tester gets 500 friends and a chat of 5,000 messages", async () => {
  await phone.im.befriend(learner, 500);
  await phone.im.fill(learner, "20001", 5000);
  expect(await friends()).toHaveLength(509);
  const [longest] = await allChats();
  expect(longest).toMatchObject({ conversationId: chatWith("20001"), unreadCount: 0 });
  await phone.im.say("20001", "One more");
  await expect.poll(() => pushed).toHaveLength(1);
  expect((await newest("20001"))[0]).toEqual(pushed[0]);
});
