/*
 * Plays links into chats through the whole main page, with the demo phone as host, and checks when
 * a chat opens and when it must not. Each test decides what the host answers to `getConversations`
 * and lets the opening run while it changes the circumstances. The account is signed in before
 * each test, but `IMManager` is left to the test, so that the wait for it can be tested as well.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { IMManager } from "@/im/manager/im_manager";
import { currentConversationId, openIMChatPageByConversationId } from "@/im/util/open_chat";
import { MainPage } from "@/main/container/main_tab_page";
import { Preferences } from "@/toolkit/preferences";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;
let friends: number[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // Otherwise the settings wait for the phone's id, and the messenger for the settings.
  await (await Preferences.instance()).setBool("qz_settings_first_installation", false);
  // The account manager is a singleton that outlives a single test, so it is set up only as long
  // as its status is not ready.
  if (!account.loginStatusReady.isCompleted) account.initUserAccount();
  await account.loginStatusReady.promise;
  // `friends` is read anew at each request, so a test can change the list while an opening is
  // under way.
  phone.respond("GET /qz_rtc/v1/friend", () => {
    const data = { friends: friends.map((user_id) => ({ user_id })) };
    return { body: { code: 0, data } };
  });
  friends = [7, 8];
  await account.oneKeyLogin();
  await showApp(<MainPage viewKey={homeKey} />, [new CommonPageObserver()]);
});

// Closes the chats that a test leaves open; the page counts below start from the main page alone.
afterEach(() => homeKey.context?.navigator.popUntil((route) => route.isFirst));

/**
 * The partner stands third and the user last. The user's id is read at the call, hence only after
 * the sign-in.
 */
const idOf = (partner: number) => `0:1:${partner}:${account.user?.userId}`;
const open = (partner: number) => openIMChatPageByConversationId(idOf(partner), "notification");
const pageCount = () => homeKey.context?.navigator.routes.length;
const asked = () => phone.calls.filter(({ method }) => method === "getConversations").length;

/**
 * An empty list is how the host says that it does not know the chat. `isKnown` is asked anew for
 * every call.
 */
function answerChats(isKnown: () => boolean) {
  phone.answer(imChannel.name, "getConversations", ({ conversationIds: [conversationId] }) =>
    JSON.stringify(isKnown() ? [{ conversationId, conversationType: 1 }] : []),
  );
}

test("a chat opens over the messages as soon as the messenger knows it, and once", async () => {
  // The first question finds nothing and the second finds the chat, so one round of waiting is
  // covered.
  answerChats(() => asked() > 1);
  const opening = open(7);
  await expect.poll(() => homeKey.state?.selectedIndex).toBe(messagesTab);
  // The tab has changed already, but no chat can open before the messenger's login completes.
  expect(currentConversationId()).toBeUndefined();
  await IMManager.instance.login();
  await opening;
  await expect.poll(currentConversationId).toBe(idOf(7));
  await open(7);
  // Two pages are the main page and one chat. Opening the chat in front again adds neither a page
  // nor a question.
  expect([pageCount(), asked()]).toEqual([2, 2]);

  // Two taps on one row are one, so another chat comes later.
  await wait(600);
  await open(8);
  await expect.poll(currentConversationId).toBe(idOf(8));
  homeKey.context?.navigator.pop();
  await expect.poll(currentConversationId).toBe(idOf(7));
});

test("no chat opens for a learner who has gone elsewhere meanwhile", async () => {
  await IMManager.instance.login();
  let isKnown = false;
  answerChats(() => isKnown);
  const opening = open(7);
  // The place to be left is noted before the first question, so the tab may change only after
  // that.
  await vi.waitUntil(() => asked() > 0);
  await homeKey.state?.changeSelectedIndex(4);
  isKnown = true;
  await opening;
  expect(pageCount()).toBe(1);
});

test("a chat with a stranger stays closed, until the service calls her a friend", async () => {
  await IMManager.instance.login();
  answerChats(() => true);
  const opening = open(9);
  await vi.waitUntil(() => asked() > 0);
  // Long enough for a chat with a friend to open. The call is not repeated below: the pending one
  // must notice the new friend by itself.
  await wait(300);
  expect(pageCount()).toBe(1);
  friends = [7, 8, 9];
  await opening;
  await expect.poll(currentConversationId).toBe(idOf(9));
});

test("no link leads a minor into a chat", async () => {
  await IMManager.instance.login();
  answerChats(() => true);
  vi.spyOn(account, "isCurUserUnderage", "get").mockReturnValue(true);
  await open(7);
  // The dialog proves that the opening got as far as the check for minors. A dialog does not hide
  // a chat from `currentConversationId`, so undefined really means that none is open.
  await expect.poll(() => document.body.textContent).toContain("未成年人不开放此功能");
  expect(currentConversationId()).toBeUndefined();
});
