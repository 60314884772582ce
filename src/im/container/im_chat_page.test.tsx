import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { User } from "@/common/model/user";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { getConversationDraft, saveConversationDraft } from "@/im/util/chat_msg_utils";
import { imServices } from "@/im/util/im_services";
import { MainPage } from "@/main/container/main_tab_page";
import { buttonOf } from "@/main/testing_home";
import { offerUpperServices } from "@/main/upper_services";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { nextFrame, showApp } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

vi.mock("@/im/util/chat_msg_utils", { spy: true });

const account = UserAccountManager.instance;
const partner = "10001";
let phone: Phone;
let screen: HTMLElement;
let conversation: Conversation;
let conversationId: string;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // Otherwise the settings wait for the phone's id, and the messenger for the settings.
  await (await Preferences.instance()).setBool("qz_settings_first_installation", false);
  if (!account.loginStatusReady.isCompleted) {
    IMManager.instance.listenAccountState();
    FriendManager.instance.listenAccountState();
    ConversationListManager.instance.listenIMAccountState();
    account.initUserAccount();
  }
  await account.loginStatusReady.promise;
  await account.oneKeyLogin();
  conversation = await vi.waitUntil(() =>
    ConversationListManager.instance.allConversationList.value.find((each) =>
      each.conversationId?.includes(partner),
    ),
  );
  conversationId = conversation.conversationId ?? "";
  ({ screen } = await showApp(<MainPage viewKey={homeKey} />, [new CommonPageObserver()]));
  offerUpperServices();
});

afterEach(async () => {
  vi.restoreAllMocks();
  await account.logout();
});

async function open(): Promise<void> {
  void openPage(pages.IMChatPage({ conversation }), { mayRepeat: true });
  await expect.poll(texts).not.toEqual([]);
  const { navigator } = homeKey.context!;
  await expect.poll(() => navigator.top?.animation.status).toBe("completed");
}

const bubbles = () => [...screen.querySelectorAll<HTMLElement>(".message .text")];
const texts = () => bubbles().map((bubble) => bubble.textContent);
const marks = () => screen.querySelectorAll('[aria-label="重新发送"]').length;
const isSending = () => list().querySelector(".turning") !== null;
/** The busy signs of the chat. */
const signs = () => screen.querySelectorAll(".from-end .turning").length;
/** The page below may scroll as well. */
const list = () => bubbles()[0]!.closest<HTMLElement>(".scroll-view")!;
const field = () => screen.querySelector("textarea")!;
const callsOf = (method: string) => phone.calls.filter((call) => call.method === method);
const readings = () =>
  callsOf("getInitMessages").filter(({ args }) => JSON.stringify(args).includes(conversationId));
const middleOf = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x + width / 2, y + height / 2] as const;
};

function type(text: string): void {
  field().focus();
  field().value = text;
  field().dispatchEvent(new InputEvent("input", { bubbles: true }));
}

async function send(text: string): Promise<void> {
  type(text);
  await nextFrame();
  buttonOf(screen, "发送").click();
}

test("a text is sent once, and the second tap of a double tap calls nobody", async () => {
  const call = vi.spyOn(imServices, "startVideoChatByCalling").mockResolvedValue();
  await open();
  // However busy the machine is, the two taps are quick.
  const time = vi.spyOn(performance, "now").mockReturnValue(performance.now());
  await send("Hi there!");
  // It is in the other one's place.
  buttonOf(screen, "闪聊").click();
  time.mockRestore();
  expect([call.mock.calls.length, field().value, document.activeElement]).toEqual([0, "", field()]);
  await expect.poll(() => texts().at(-1)).toBe("Hi there!");
  await expect.poll(isSending).toBe(false);
  expect(texts().filter((text) => text === "Hi there!")).toHaveLength(1);
  expect(callsOf("sendMessage")).toHaveLength(1);
});

test("a blocked account sends nothing, and its text stays", async () => {
  vi.spyOn(User.prototype, "accountBlocked", "get").mockReturnValue(true);
  await open();
  await send("Hi there!");
  await expect.poll(() => screen.textContent).toContain("账号违规提醒");
  expect([field().value, callsOf("sendMessage").length]).toEqual(["Hi there!", 0]);
  buttonOf(screen, "知道了").click();
});

test("a text that was not sent keeps its place with a mark, which sends it again", async () => {
  await open();
  // The messenger has a copy of the first text, but not of the second one.
  phone.network("none");
  await send("one");
  await expect.poll(marks).toBe(1);
  const letSend = phone.answer(imChannel.name, "sendMessage", () => {
    throw new Error("refused");
  });
  await send("two");
  await expect.poll(marks).toBe(2);
  letSend();

  buttonOf(screen, "重新发送").click();
  await expect.poll(() => callsOf("resendMessage").length + callsOf("sendMessage").length).toBe(3);
  await expect.poll(marks).toBe(2);
  phone.network("wifi");
  for (const left of [1, 0]) {
    buttonOf(screen, "重新发送").click();
    await expect.poll(() => [marks(), isSending()]).toEqual([left, false]);
  }
  expect(
    texts()
      .filter((text) => text === "one" || text === "two")
      .sort(),
  ).toEqual(["one", "two"]);
});

test("a text that is still on its way when its chat opens again is followed to its end", async () => {
  await open();
  const [end, endAgain] = [new Completer(), new Completer()];
  phone.answer(imChannel.name, "sendMessage", () => end.promise.then(() => false));
  phone.answer(imChannel.name, "resendMessage", () => endAgain.promise.then(() => false));
  await send("See you");
  const states = [0, 3];
  phone.answer(imChannel.name, "getInitMessages", () => {
    const text = { conversationId, msgId: 0, msgType: 10001, sender: account.user?.userId };
    return JSON.stringify([
      { ...text, uuid: "1", msgStatus: states[0], content: JSON.stringify({ text: "See you" }) },
      { ...text, uuid: "2", msgStatus: states[1], content: JSON.stringify({ text: "Hello?" }) },
    ]);
  });
  homeKey.context?.navigator.pop();
  await open();
  await expect.poll(isSending).toBe(true);
  buttonOf(screen, "重新发送").click();
  await expect.poll(marks).toBe(0);
  const updates = callsOf("getConversations").length;
  states.splice(0, 2, 3, 0);
  end.complete();
  // The row in the list tells of it as well.
  await expect.poll(() => callsOf("getConversations").length).toBeGreaterThan(updates);
  await expect.poll(() => [marks(), isSending()]).toEqual([1, true]);
  states[1] = 3;
  endAgain.complete();
  await expect.poll(() => [marks(), isSending()]).toEqual([2, false]);
});

test("a draft is there again, and leaving the chat keeps it and marks the chat as read", async () => {
  await saveConversationDraft(conversationId, "See you");
  await open();
  await expect.poll(() => field().value).toBe("See you");
  type("See you at eight");
  homeKey.context?.navigator.pop();
  await expect.poll(() => callsOf("markConversationAsRead")).toHaveLength(1);
  expect(await getConversationDraft(conversationId)).toBe("See you at eight");
  expect(JSON.stringify(localStorage)).not.toContain("See you");
});

test("a draft that comes late replaces nothing, and is not lost before it comes", async () => {
  await saveConversationDraft(conversationId, "See you");
  const stored = new Completer<string>();
  vi.mocked(getConversationDraft).mockReturnValueOnce(stored.promise);
  await open();
  homeKey.context?.navigator.pop();
  await expect.poll(() => callsOf("markConversationAsRead")).toHaveLength(1);
  expect(await getConversationDraft(conversationId)).toBe("See you");

  vi.mocked(getConversationDraft).mockReturnValueOnce(stored.promise);
  await open();
  type("Hello");
  stored.complete("See you");
  await nextFrame();
  expect(field().value).toBe("Hello");
});

test("the chat of a learner who signs out closes, keeps her draft and marks nothing", async () => {
  await open();
  type("See you");
  await account.logout();
  await expect.poll(() => screen.querySelector("textarea")).toBeNull();
  expect(callsOf("markConversationAsRead")).toEqual([]);
  await account.oneKeyLogin();
  expect(await getConversationDraft(conversationId)).toBe("See you");
});

test("an app that pauses may not come back: what was typed and read is kept", async () => {
  await platform.start(async () => false);
  await open();
  type("See you");
  phone.lifecycle("paused");
  await expect.poll(() => callsOf("markConversationAsRead")).toHaveLength(1);
  expect(await getConversationDraft(conversationId)).toBe("See you");
  phone.lifecycle("resumed");
  expect(field().value).toBe("See you");
});

test("what was typed is kept when the app ends under another page", async () => {
  await open();
  type("See you");
  void openPage(pages.IMMockPage({}));
  await expect.poll(() => getConversationDraft(conversationId)).toBe("See you");
  homeKey.context?.navigator.pop();
  expect(callsOf("markConversationAsRead")).toEqual([]);
});

test("a chat rests at its end, and older messages come in above what is read", async () => {
  await phone.im.fill(account.user?.userId ?? "", partner, 300);
  await open();
  const last = texts().at(-1);
  expect(list().scrollTop).toBe(0);
  const way = () => list().scrollHeight - list().clientHeight;
  await expect.poll(way).toBeGreaterThan(screen.clientHeight);
  await nextFrame();
  expect(signs()).toBe(0);

  const older = new Completer();
  phone.answer(imChannel.name, "getOlderMessages", (_, real) => older.promise.then(real));
  list().scrollTop = -list().scrollHeight;
  const oldest = () => list().scrollTop + list().scrollHeight - list().clientHeight < 2;
  await expect.poll(oldest).toBe(true);
  await expect.poll(signs).toBe(1);
  await nextFrame();
  const read = bubbles().find((each) => each.getBoundingClientRect().top > 300);
  const place = read?.getBoundingClientRect().top;
  older.complete();
  await expect.poll(oldest).toBe(false);
  expect(read?.getBoundingClientRect().top).toBeCloseTo(place ?? 0, -1);
  await phone.im.say(partner, "Are you there?");
  await nextFrame();
  expect(read?.getBoundingClientRect().top).toBeCloseTo(place ?? 0, -1);

  list().scrollTop = 0;
  await expect.poll(() => texts().slice(-2)).toEqual([last, "Are you there?"]);
});

test("a chat that cannot be read at first shows as soon as it can", async () => {
  let isBroken = true;
  phone.answer(imChannel.name, "getInitMessages", (_, real) => {
    if (isBroken) throw new Error("not now");
    return real();
  });
  void openPage(pages.IMChatPage({ conversation }), { mayRepeat: true });
  await expect.poll(() => readings().length).toBeGreaterThan(1);
  isBroken = false;
  await expect.poll(texts).not.toEqual([]);
  const { length } = readings();
  await wait(1200);
  expect(readings()).toHaveLength(length);
});

test("a slow messenger is asked once more, then left alone, and the chat says that it loads", async () => {
  const answer = new Completer();
  phone.answer(imChannel.name, "getInitMessages", (_, real) => answer.promise.then(real));
  void openPage(pages.IMChatPage({ conversation }), { mayRepeat: true });
  await expect.poll(signs).toBe(1);
  await expect.poll(readings).toHaveLength(2);
  await wait(1200);
  answer.complete();
  await expect.poll(texts).not.toEqual([]);
  expect(signs()).toBe(0);
  await wait(1200);
  expect(readings()).toHaveLength(2);
});

test("a chat without messages does not say for ever that it loads", async () => {
  phone.answer(imChannel.name, "getInitMessages", async () => {
    await wait(1500);
    return "[]";
  });
  void openPage(pages.IMChatPage({ conversation }), { mayRepeat: true });
  await expect.poll(signs).toBe(1);
  await expect.poll(signs).toBe(0);
  await wait(1200);
  expect(signs()).toBe(0);
});

test("a tap beside the messages closes the keyboard, one on a message does not", async () => {
  await open();
  field().focus();
  await tapAt(middleOf(bubbles()[0]!));
  expect(document.activeElement).toBe(field());
  await tapAt([195, 600]);
  await expect.poll(() => document.activeElement).not.toBe(field());
});

test("on iOS the keyboard sends, but not with the key that ends a composition", async () => {
  vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  phone.platform = "ios";
  await open();
  type("你好");
  const press = (keyCode: number) =>
    field().dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", keyCode, bubbles: true }));
  press(229);
  expect(field().value).toBe("你好");
  press(13);
  expect(field().value).toBe("");
  await expect.poll(() => texts().at(-1)).toBe("你好");
});

test("cards take up an invitation, or call the partner", async () => {
  const call = vi.spyOn(imServices, "startVideoChatByCalling").mockResolvedValue();
  const accept = vi.spyOn(imServices, "acceptVideoChatInvite").mockResolvedValue();
  await open();
  await phone.im.invite(partner);
  const card = () => buttonOf(screen, "邀请你闪聊发起闪聊");
  await expect.poll(card).toBeTruthy();
  card().click();
  expect(accept.mock.lastCall?.[0]).toMatchObject({
    ...{ enterFrom: "message_person_card", scene: 1, roomId: expect.any(String) },
    targetUser: { id: `12:${partner}` },
  });
  await phone.im.tell(partner, 20018, { chat_time: "125000" });
  await expect.poll(() => screen.textContent).toContain("02:05");
  buttonOf(screen, "02:05发起闪聊").click();
  expect(call.mock.lastCall?.[0]).toMatchObject({ targetUser: { id: `12:${partner}` } });
});

test("a chat closes when its partner ends the friendship", async () => {
  await open();
  type("See you");
  await phone.im.tell(partner, 20015);
  await expect.poll(() => screen.querySelector("textarea")).toBeNull();
  expect(callsOf("markConversationAsRead")).toEqual([]);
});

test("a chat closes with its partner's blocking, and only from the menu it stays unread", async () => {
  const openDetail = vi.spyOn(imServices, "openFriendDetail").mockResolvedValue(false);
  const showMore = vi.spyOn(imServices, "showChatMore");
  showMore.mockImplementation(async ({ afterBlockFriend }) => afterBlockFriend());
  onTestFinished(() => [openDetail, showMore].forEach((service) => service.mockRestore()));
  await open();
  buttonOf(screen, "更多").click();
  await expect.poll(() => screen.querySelector("textarea")).toBeNull();
  expect(callsOf("markConversationAsRead")).toEqual([]);

  await open();
  await phone.im.tell(partner, 20014);
  await expect.poll(() => screen.textContent).toContain("已和你相互喜欢");
  const card = bubbles().find((each) => each.textContent === "小鹿不迷路 · 23 · 双鱼座");
  card?.click();
  await expect.poll(() => screen.querySelector("textarea")).toBeNull();
  const enterFrom = "message_match";
  expect(openDetail).toHaveBeenCalledWith(expect.objectContaining({ enterFrom }));
  await expect.poll(() => callsOf("markConversationAsRead")).toHaveLength(1);
});
