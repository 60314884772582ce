/*
 * Drives the main page on a demo phone as a learner and the host would: with taps, the back key,
 * lifecycle changes and sessions that expire. Reports are read back from the calls that the phone
 * recorded on the applog channel. The clock is the real one plus an offset, so a stay of minutes
 * costs no waiting, while timers still need a real wait.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { applogChannel } from "@/channels/applog";
import { deviceChannel } from "@/channels/device";
import { recorderChannel } from "@/channels/recorder";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { homeKey } from "@/common/util/home_key";
import { openLoginPage, recorderState } from "@/common/util/upper_services";
import { appWaits, MainPage } from "@/main/container/main_tab_page";
import { offerUpperServices } from "@/main/upper_services";
import { startPlatform } from "@/toolkit/app";
import { Preferences } from "@/toolkit/preferences";
import { DialogRoute, PageRoute } from "@/toolkit/route";
import { showApp, type TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const minute = 60_000;
/**
 * Grows from test to test and isn't reset; the page compares times with each other, so only what
 * passes within a test matters.
 */
let ahead = 0;
/**
 * Taken before the mock is in place, so that the mock reaches the real clock and doesn't call
 * itself. A detached method needs its receiver, hence the call with performance.
 */
const { now } = performance;
let phone: Phone;
let app: TestApp;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.answer(accountChannel.name, "isLogin", false);
  vi.spyOn(performance, "now").mockImplementation(() => now.call(performance) + ahead);
  // A getter, because app is assigned only after the platform has started.
  await startPlatform(() => app);
  app = await showApp(<MainPage viewKey={homeKey} />, [pageRouteObserver, routeObserver]);
  offerUpperServices();
});

afterEach(() => {
  vi.restoreAllMocks();
});

/** Those of the bar; pages have tabs of their own. */
const tabs = () =>
  [...app.screen.querySelectorAll<HTMLElement>("[role=tab]")].filter(({ ariaLabel }) =>
    ["课程", "背单词", "练口语", "消息", "我的"].includes(ariaLabel ?? ""),
  );
const tabNames = () => tabs().map((tab) => tab.textContent);
const selected = () => tabs().find((tab) => tab.ariaSelected === "true")?.textContent;
const tap = (name: string) =>
  tabs()
    .find((tab) => tab.textContent === name)
    ?.click();

function pass(time: number): void {
  ahead += time;
}

/** What was reported of the tabs so far, with the minutes of a stay. */
function tabEvents(): string[] {
  return phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => event.endsWith("_tab"))
    .map(({ event, extJsonStr }) => {
      const { tab_name: name, stay_time: time } = JSON.parse(extJsonStr);
      // An enter event carries no time, and its undefined is filtered out below. Rounding drops
      // the milliseconds that really passed: a little over 7 minutes reads as 7.
      const minutes = time && Math.round(time / minute);
      return [event, name, minutes].filter((part) => part !== undefined).join(" ");
    });
}

test("a tap changes the tab and reports it, a tap on the same tab does not", async () => {
  expect(selected()).toBe("练口语");
  pass(7 * minute);
  tap("背单词");
  await expect.poll(selected).toBe("背单词");
  tap("背单词");
  // Leaves time for a report of the second tap, so that its absence means something.
  await wait(20);
  expect(tabEvents()).toEqual(["leave_tab spoken_English 7", "enter_tab feed"]);
});

test("the messages are only for those who sign in", async () => {
  let signsIn = false;
  // Takes the place of the login page. It reads signsIn at each call, so the second tap on the
  // messages gets the other answer.
  openLoginPage.fill(async () => signsIn);
  tap("消息");
  await expect.poll(() => app.screen.textContent).toContain("请登录后使用");
  expect([selected(), tabEvents()]).toEqual(["练口语", []]);
  signsIn = true;
  tap("消息");
  await expect.poll(selected).toBe("消息");
});

test("the courses go with the last of the balance, and nothing is reported of that", async () => {
  const account = UserAccountManager.instance;
  const setBalance = (balance: number) => {
    phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: { balance } } });
    return account.getUserBalance();
  };
  // Without a balance the course tab is hidden, and index 0 leads to the words.
  await homeKey.state?.changeSelectedIndex(0);
  await expect.poll(selected).toBe("背单词");
  expect(tabNames()).toEqual(["背单词", "练口语", "消息", "我的"]);

  await setBalance(100);
  await expect.poll(tabNames).toEqual(["课程", "背单词", "练口语", "消息", "我的"]);
  tap("课程");
  await expect.poll(selected).toBe("课程");
  // Taken after the tap's own reports, so that an equal list shows the forced move added none.
  const before = tabEvents();
  await setBalance(0);
  await expect.poll(selected).toBe("背单词");
  expect(tabNames()).toHaveLength(4);
  expect(tabEvents()).toEqual(before);
});

test("the second press of the back key within two seconds closes the app", async () => {
  // False lets the host close the app.
  const press = () => phone.call("platform", "back");
  expect(await press()).toBe(true);
  await expect.poll(() => app.screen.textContent).toContain("再次返回退出App");
  // Exactly two seconds are too many: the next press counts as a first one again and only the one
  // right after it closes the app.
  pass(2000);
  expect(await press()).toBe(true);
  expect(await press()).toBe(false);
});

test("a page over the tabs ends the stay in one, a dialog does not", async () => {
  // The dialog must not show in the reports either: the first leave below still has the full 10
  // minutes.
  void app.navigator.push(new DialogRoute({ builder: () => "dialog" }));
  app.navigator.pop();
  expect(appWaits.mainShow).toBeUndefined();

  pass(10 * minute);
  void app.navigator.push(new PageRoute({ builder: () => "page" }));
  // Taken before the pop, since the page completes this promise on return and then unsets
  // mainShow.
  const isBack = appWaits.mainShow?.promise;
  // These 40 minutes belong to no tab. The stay begins anew on return, so the last leave says 3.
  pass(40 * minute);
  app.navigator.pop();
  await isBack;
  expect(appWaits.mainShow).toBeUndefined();
  pass(3 * minute);
  tap("背单词");
  await wait(20);
  expect(tabEvents()).toEqual([
    ...["leave_tab spoken_English 10", "enter_tab spoken_English"],
    ...["leave_tab spoken_English 3", "enter_tab feed"],
  ]);
});

test("in the background the stay and a running recording end", async () => {
  // The page listens to the lifecycle only from one second after its first frame.
  await wait(1100);
  recorderState.isRecordingNow = true;
  const recorderCalls = () =>
    phone.calls
      .filter(({ channel }) => channel === recorderChannel.name)
      .map((call) => call.method);
  phone.lifecycle("inactive");
  await expect.poll(recorderCalls).toEqual(["endRecording"]);
  // Being inactive ends the recording but not the stay; the leave is reported on the pause.
  expect(tabEvents()).toEqual([]);

  phone.lifecycle("paused");
  await expect.poll(() => appWaits.lifeCycle).toBeDefined();
  phone.lifecycle("resumed");
  await expect.poll(() => appWaits.lifeCycle).toBeUndefined();
  // No pause lies between these two, so they must add neither a leave nor an enter.
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  await wait(20);
  expect(tabEvents().map((event) => event.split(" ")[0])).toEqual(["leave_tab", "enter_tab"]);
});

test("who came back to the words quickly is asked for notifications once", async () => {
  const preferences = await Preferences.instance();
  preferences.clear();
  phone.answer(deviceChannel.name, "isNotificationEnabled", false);
  const guide = "开启推送通知";
  pass(10 * minute);
  // Entering the words twice and then coming back from a page each start the check for the guide;
  // a later check cancels the timer of the one before.
  for (const index of [1, 2, 1]) await homeKey.state?.changeSelectedIndex(index);
  void app.navigator.push(new PageRoute({ builder: () => "page" }));
  app.navigator.pop();
  await expect.poll(() => app.screen.textContent).toContain(guide);
  app.navigator.pop();
  // Leaves time for a second guide, had another timer still been running.
  await wait(500);
  expect(app.screen.textContent).not.toContain(guide);
});

test("when a session expires, what lies above the tabs goes with it", async () => {
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  void app.navigator.push(new PageRoute({ builder: () => "bills" }));
  void app.navigator.push(new DialogRoute({ builder: () => "a question" }));
  QZToast.showProgressHud("提交中");
  // The host says that nobody is signed in any more.
  expect(await account.isLoginAsync()).toBe(false);
  await expect.poll(() => app.navigator.routes.length).toBe(1);
  expect(QZToast.isVisible).toBe(false);
});

test("what must be answered stays when a session expires", async () => {
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  void app.navigator.push(new PageRoute({ builder: () => "bills" }));
  const context = homeKey.context;
  const notice = showCommonDialog({ context, child: "a notice", mustBeAnswered: true });
  // The tabs, the bills and the notice.
  await expect.poll(() => app.navigator.routes.length).toBe(3);
  expect(await account.isLoginAsync()).toBe(false);
  await wait(50);
  // While the answer is due even the page below the notice stays; both are gone after it.
  expect(app.navigator.routes.length).toBe(3);
  app.navigator.pop("read");
  expect(await notice).toBe("read");
  await expect.poll(() => app.navigator.routes.length).toBe(1);
});
