/*
 * Drives the settings page inside the home screen of a simulated phone and checks what the learner
 * sees, what is stored and what the phone is asked. Before each test the phone and the preferences
 * are reset, and then the home is shown anew. The tests open the page through one helper, press
 * switches and buttons by their labels, and poll, because most effects arrive after promises
 * settle. Answers given to the phone's channels must be in place before the step that asks for
 * them.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { deviceChannel } from "@/channels/device";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { UserType } from "@/common/model/user";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let preferences: Preferences;

// The order matters: the reset comes before the answers, and the preferences are emptied before
// the home is shown, so that it starts without the choices of an earlier test. The channel name
// "official" keeps the tester's tools off the page.
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await platform.start(async () => false);
  phone.answer(deviceChannel.name, "getChannelName", "official");
  phone.answer(deviceChannel.name, "gotoNotificationSetting", null);
  preferences = await Preferences.instance();
  preferences.clear();
  ({ screen } = await showHome());
});

// The spies sit on shared manager instances, so without this they would last into the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * The promise of the closing is wrapped in an object on purpose. An async function that returned
 * it bare would adopt it, and awaiting open() would then last until the page closes.
 */
async function open(): Promise<{ closed: Promise<unknown> }> {
  const closed = openPage(pages.SettingsPage({}), { mayRepeat: true });
  await expect.poll(() => switchOf("推送消息设置")).toBeTruthy();
  // The page has asked the service before, so that its own answer is there too.
  await AppSettingManager.instance.getSettings({ fetchRemote: true });
  return { closed };
}
/**
 * Null while the page shows no switch of that name, which the clipboard test relies on.
 */
const switchOf = (name: string) =>
  screen.querySelector<HTMLElement>(`[role=switch][aria-label="${name}"]`);
/**
 * Gives the attribute's text, "true" or "false", and not a boolean, hence the quoted values in the
 * expectations.
 */
const isOn = (name: string) => switchOf(name)?.ariaChecked;
const settingsOpened = () =>
  phone.calls.filter(({ method }) => method === "gotoNotificationSetting").length;

// The learner's wish and the phone's permission are kept apart. The switch first shows the wish;
// after the return from the phone's settings it shows false, as permission is still lacking, while
// the stored wish stays true.
test("push goes on only with the phone's permission, for which its settings open", async () => {
  phone.answer(deviceChannel.name, "isNotificationEnabled", false);
  await open();
  expect(isOn("推送消息设置")).toBe("false");
  switchOf("推送消息设置")?.click();
  await expect.poll(settingsOpened).toBe(1);
  expect(isOn("推送消息设置")).toBe("true");

  phone.lifecycle("paused");
  phone.lifecycle("resumed");
  await expect.poll(() => isOn("推送消息设置")).toBe("false");
  expect(preferences.getBool("enablePushNotification")).toBe(true);
});

test("a choice shows at once on the page opened anew, however slow the service", async () => {
  const { closed } = await open();
  const answered = new Completer<ScriptedReply>();
  // The reply is held back, so that the reopened page can't owe its state to the service.
  phone.respond("GET /qz_user/v1/get_device_preference", () => answered.promise);
  switchOf("推送消息设置")?.click();
  await expect.poll(() => isOn("推送消息设置")).toBe("false");
  void homeKey.context?.navigator.maybePop();
  await closed;
  void openPage(pages.SettingsPage({}), { mayRepeat: true });
  await expect.poll(() => switchOf("推送消息设置")).toBeTruthy();
  expect(isOn("推送消息设置")).toBe("false");
  // Ends the held request, so that it doesn't stay pending after the test.
  answered.complete({ status: 500 });
});

test("videos start on mobile data once the learner says so", async () => {
  await open();
  switchOf("非 WiFi 下自动播放")?.click();
  await expect.poll(() => isOn("非 WiFi 下自动播放")).toBe("true");
  await expect.poll(() => preferences.getBool("autoPlayViaWWAN")).toBe(true);
});

test("the clipboard is left alone only after a confirmation", async () => {
  await open();
  expect(switchOf("剪贴板检测")).toBeNull();
  // Both values must be in place before the second opening, as the page asks for the iOS version
  // once, when it starts.
  vi.spyOn(DevicePlugin.instance, "isIOS14").mockResolvedValue(true);
  vi.spyOn(SettingManager.instance, "clipboardDetectEnable", "get").mockReturnValue(true);
  await open();
  switchOf("剪贴板检测")?.click();
  await expect.poll(() => screen.textContent).toContain("会影响课程兑换");
  buttonOf(screen, "暂不关闭").click();
  await expect.poll(() => screen.textContent).not.toContain("会影响课程兑换");
  // Declining leaves the switch on; only the second round, which confirms, turns it off.
  expect(isOn("剪贴板检测")).toBe("true");

  switchOf("剪贴板检测")?.click();
  await expect.poll(() => screen.textContent).toContain("会影响课程兑换");
  buttonOf(screen, "确认关闭").click();
  await expect.poll(() => isOn("剪贴板检测")).toBe("false");
  expect(AppSettingManager.instance.isClipboardOpen).toBe(false);
});

test("who may withdraw finds her certification also when her profile comes after the page", async () => {
  await signIn();
  const account = UserAccountManager.instance;
  const { user } = account;
  await account.updateUser(user!.copyWith({ userType: UserType.normal }));
  await open();
  expect(screen.textContent).not.toContain("实名认证");
  await account.updateUser(user!.copyWith({ userType: UserType.special, internal: false }));
  // The tile's subtitle follows its title directly in the text. Either state passes, since the
  // test is about the tile and the fetched answer being there.
  await expect.poll(() => screen.textContent).toMatch(/实名认证(已|未)认证/);
});

test("a sign-out that the phone refuses is told", async () => {
  await signIn();
  // answer() hands back a function that takes the answer away again; it is called at the end of
  // the test.
  const undo = phone.answer(accountChannel.name, "logout", false);
  const { closed } = await open();
  buttonOf(screen, "退出登录").click();
  await expect.poll(() => screen.textContent).toContain("确认要退出登录吗");
  buttonOf(screen, "确认").click();
  // The page closes although the sign-out failed, so the message is looked for after that.
  await closed;
  await expect.poll(() => screen.textContent).toContain("退出登录失败，请重试");
  expect(UserAccountManager.instance.isLogin).toBe(true);
  undo();
});

test("a tester finds the choice of the start's tab as it was stored", async () => {
  phone.answer(deviceChannel.name, "getChannelName", "local_test");
  // Must be stored before the page opens, because the page loads the stored choice before it shows
  // the select.
  await preferences.setString("at_machine", "no");
  await open();
  await expect
    .poll(() => screen.querySelector("select")?.selectedOptions[0]?.text)
    .toBe("启动App默认在「真人闪聊」");
});

test("signing out asks first, then closes the page with true", async () => {
  const account = UserAccountManager.instance;
  await signIn();
  const { closed } = await open();
  buttonOf(screen, "退出登录").click();
  await expect.poll(() => screen.textContent).toContain("确认要退出登录吗");
  // While the question is open nothing has happened yet: the learner is still signed in.
  expect(account.isLogin).toBe(true);
  buttonOf(screen, "确认").click();
  expect(await closed).toBe(true);
  expect(account.isLogin).toBe(false);
});
