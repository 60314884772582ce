import { afterEach, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { imChannel, imMessages } from "@/channels/im";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { accounts, chatWith, showMessages } from "@/im/testing_messages";
import { showFriendPicker } from "@/im/util/friend_picker";
import { imServices } from "@/im/util/im_services";
import { imListViewIsScrolling } from "@/im/util/list_scrolling";
import { currentConversationId } from "@/im/util/open_chat";
import { buttonOf } from "@/main/testing_home";
import { pages } from "@/pages";
import { Preferences } from "@/toolkit/preferences";
import { drag, tapAt } from "@/toolkit/testing_touch";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;
let screen: HTMLElement;
let chats: Record<string, object> = {};

// The first touch of a page takes its time.
beforeAll(() => drag([100, 100], [100, 200]));

afterEach(async () => {
  homeKey.context?.navigator.popUntil((route) => route.isFirst);
  await account.logout();
});

async function show(conversations: Record<string, object>): Promise<void> {
  chats = conversations;
  phone = await startPhone({ frame: false });
  ({ screen } = await showMessages(phone, () => chats));
}

const saying = (text: string) => ({
  lastMessage: { msgId: 5, msgType: 10001, content: JSON.stringify({ text }) },
});
const rows = () => [...screen.querySelectorAll(".list-row")].map((row) => row.textContent);
const names = () => rows().map((row) => /user (\d+?)1970/.exec(row ?? "")?.[1]);
const rowOf = (partner: string) => buttonWith(`user ${partner}1970`);
/** The one on top. */
const buttonWith = (text: string) =>
  [...screen.querySelectorAll<HTMLElement>("[role=button]")].findLast((each) =>
    each.textContent?.includes(text),
  )!;
const callsOf = (method: string) => phone.calls.filter((call) => call.method === method);

test("a row says who it is, what came last, and how much is unread", async () => {
  const asked = { lastMessage: { msgId: 5, msgType: 20004, ext: { from_user: "8" } } };
  await show({
    7: { unreadCount: 120, ...saying("Hi!") },
    9: { lastMessage: { msgId: 0, msgStatus: 3 } },
    [accounts.requests]: asked,
    [accounts.invitations]: asked,
    [accounts.notices]: saying("Welcome"),
  });
  await expect
    .poll(rows)
    .toEqual([
      "99+user 71970年1月1日[在线] Hi!",
      "user 91970年1月1日[在线] 消息发送失败",
      `user ${accounts.requests}1970年1月1日[在线] user 8 想加你为好友`,
      `user ${accounts.invitations}1970年1月1日[在线] user 8 邀请你闪聊`,
      `user ${accounts.notices}1970年1月1日Welcome`,
    ]);
});

test("a tap opens the chat and reads it; a child may open only notices", async () => {
  await show({ 7: { unreadCount: 2 }, [accounts.notices]: {} });
  await expect.poll(names).toEqual(["7", accounts.notices]);
  account.user!.underage = true;
  rowOf("7").click();
  await expect.poll(() => document.body.textContent).toContain("未成年人不开放此功能");
  buttonOf(screen, "了解了").click();
  expect(callsOf("markConversationAsRead")).toEqual([]);
  rowOf(accounts.notices).click();
  await expect.poll(() => homeKey.context?.navigator.routes.length).toBe(2);
  homeKey.context?.navigator.pop();

  account.user!.underage = false;
  rowOf("7").click();
  await expect.poll(currentConversationId).toBe(chatWith("7"));
  expect(callsOf("markConversationAsRead").at(-1)?.args).toEqual({ conversationId: chatWith("7") });
});

test("a tap on a picture opens the profile, and nothing before that has come", async () => {
  const openFriendDetail = vi.spyOn(imServices, "openFriendDetail").mockResolvedValue(true);
  await show({ 7: {}, 404: {} });
  await expect.poll(() => rows().length).toBe(2);
  buttonOf(screen, "的资料").click();
  expect(openFriendDetail).not.toHaveBeenCalled();
  buttonOf(screen, "user 7的资料").click();
  expect(openFriendDetail.mock.lastCall?.[0].friendInfo.userId).toBe("7");
  expect(currentConversationId()).toBeUndefined();
  openFriendDetail.mockRestore();
});

test("friends that could not be had at first are not said to be missing, and come by themselves", async () => {
  await show({ 7: {}, [accounts.requests]: {} });
  await account.logout();
  (await Preferences.instance()).clear();
  phone.respond("GET /qz_rtc/v1/friend", { status: 500 });
  await account.oneKeyLogin();
  await expect.poll(() => screen.textContent).toContain("点击屏幕重试");
  const asked = {
    conversationId: chatWith(accounts.requests),
    conversationType: 1,
    msgType: 20004,
  };
  await phone.call(imMessages.name, "", JSON.stringify([{ ...asked, sender: 9 }]));
  expect(rows()).toEqual([]);
  const data = { friends: [{ user_id: 7 }] };
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data } });
  phone.network("mobile");
  await expect.poll(() => names().sort()).toEqual([accounts.requests, "7"]);
});

test("a conversation that is swiped aside goes once the learner has confirmed it", async () => {
  await show({ 7: {}, 8: {} });
  await expect.poll(names).toEqual(["7", "8"]);
  for (const [answer, left] of [
    ["取消", ["7", "8"]],
    ["确定", ["7"]],
  ] as const) {
    await drag([300, 150], [180, 150]);
    await expect.poll(() => document.elementFromPoint(360, 150)?.textContent).toBe("删除");
    await tapAt([360, 150]);
    await expect.poll(() => screen.textContent).toContain("将清空该聊天的消息记录");
    buttonOf(screen, answer).click();
    await expect.poll(() => screen.textContent).not.toContain("将清空该聊天的消息记录");
    await expect.poll(names).toEqual(left);
  }
  expect(callsOf("deleteConversation")).toHaveLength(1);
});

test("an empty list says why, and a tap tries again", async () => {
  const errorText = "网络不可用，点击屏幕重试";
  await show({ 7: {} });
  await account.logout();
  await expect.poll(() => screen.textContent).toContain("点击登录查看消息");

  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const letIn = phone.answer(imChannel.name, "login", false);
  await account.oneKeyLogin();
  expect(screen.textContent).not.toContain(errorText);
  await vi.advanceTimersByTimeAsync(15_000);
  vi.useRealTimers();
  await expect.poll(() => screen.textContent).toContain(errorText);

  letIn();
  const { instance } = ReachabilityPlugin;
  for (const status of [NetworkStatus.notReachable, NetworkStatus.reachableViaWiFi]) {
    instance.networkStatus = status;
    const loads = callsOf("getAllConversations").length;
    buttonWith(errorText).click();
    await vi.waitUntil(() => callsOf("getAllConversations").length > loads);
    await expect.poll(() => screen.textContent?.includes(errorText)).toBe(!status);
  }
  await expect.poll(names).toEqual(["7"]);
});

test("messages that could not be loaded are not said to be missing", async () => {
  await show({ 7: {} });
  await account.logout();
  const repair = phone.answer(imChannel.name, "getAllConversations", () => {
    throw { code: "im" };
  });
  await account.oneKeyLogin();
  await expect.poll(() => screen.textContent).toContain("点击屏幕重试");
  repair();
  buttonWith("点击屏幕重试").click();
  await expect.poll(rows).not.toEqual([]);
});

test("a hidden list rests, and is up to date when it shows again", async () => {
  await show({ 7: saying("one"), 8: {} });
  await expect.poll(() => rows()[0]).toContain("[在线] one");
  // What is asked for the second row may come later.
  await expect.poll(() => rows()[1]).toContain("[在线]");
  await homeKey.state?.changeSelectedIndex(2);
  const before = rows();
  phone.requests.length = 0;
  chats = { 7: { unreadCount: 1, ...saying("two") } };
  const message = { conversationId: chatWith("7"), conversationType: 1, sender: 7, msgType: 10001 };
  await phone.call(imMessages.name, "", JSON.stringify([message]));
  await vi.waitUntil(() => callsOf("getConversations").length === 1);
  await expect.poll(() => phone.requests.some(({ path }) => path.endsWith("unread"))).toBe(true);
  expect(rows()).toEqual(before);
  const paths = phone.requests.map(({ path }) => path);
  expect(paths.filter((path) => /users|query_online/.test(path))).toEqual([]);
  await homeKey.state?.changeSelectedIndex(messagesTab);
  await expect.poll(() => rows()[0]).toContain("[在线] two");
});

test("the list tells the time of its messages from the day on which it is looked at", async () => {
  onTestFinished(() => void vi.useRealTimers());
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2024, 4, 6, 12) });
  await show({ 7: { updatedTime: Date.now() } });
  await expect.poll(() => rows()[0]).toContain("12:00");
  vi.setSystemTime(new Date(2024, 4, 7, 12));
  await homeKey.state?.changeSelectedIndex(2);
  await homeKey.state?.changeSelectedIndex(messagesTab);
  await expect.poll(() => rows()[0]).toContain("昨天");
});

test("a double tap on the tab leads to what is unread, the title back to the top", async () => {
  const many = Array.from({ length: 40 }, (_, index) => [String(100 + index), {}]);
  await show({ ...Object.fromEntries(many), 120: { unreadCount: 1 } });
  await vi.waitUntil(() => rows().length > 9);
  const tab = screen.querySelector<HTMLElement>("[role=tab][aria-label=消息]")!;
  const top = () => rowOf("120").getBoundingClientRect().top - screen.getBoundingClientRect().top;
  const scrolling: boolean[] = [];
  const unfollow = imListViewIsScrolling.listen((isScrolling) => scrolling.push(isScrolling));
  onTestFinished(unfollow);
  tab.click();
  tab.click();
  await expect.poll(() => Math.round(top())).toBe(44);
  expect(scrolling[0]).toBe(true);
  buttonWith("消息").click();
  await expect.poll(() => Math.round(top())).toBe(44 + 20 * 72);
  await expect.poll(() => imListViewIsScrolling.value).toBe(false);
});

test("the friend picker offers friends, and one tap invites", async () => {
  await show({ 7: {}, [accounts.requests]: {} });
  await expect.poll(() => rows().length).toBe(2);
  const inviteFriend = vi.spyOn(imServices, "inviteFriend").mockImplementation(async (args) => {
    args.closePicker();
    await new Promise(() => {});
  });
  void showFriendPicker();
  await expect.poll(() => rows().at(-1)).toContain("邀请");
  expect(rows()).toHaveLength(3);
  const invite = buttonOf(screen, "邀请");
  invite.click();
  invite.click();
  expect(inviteFriend).toHaveBeenCalledOnce();
  expect(inviteFriend.mock.lastCall?.[0].targetUser.id).toBe("12:7");
  await expect.poll(() => rows().length).toBe(2);
  inviteFriend.mockRestore();
});

test("a page that is opened from the messages in a sheet can close the sheet as well", async () => {
  await show({ [accounts.requests]: {} });
  const { view, name } = pages.IMTabPage({ inTab: false });
  void showCommonModalBottomSheet({
    context: homeKey.context,
    name,
    fill: true,
    builder: () => view,
  });
  await expect.poll(() => rows().length).toBe(2);
  rowOf(accounts.requests).click();
  await expect.poll(() => homeKey.context?.navigator.routes.length).toBe(3);
  await expect.poll(() => screen.textContent).toContain("新的朋友");
  buttonOf(screen, "关闭").click();
  expect(homeKey.context?.navigator.routes.length).toBe(1);
});
