/*
 * Checks when the learner is asked to allow notifications, and when the app's own push setting is
 * switched on afterwards. Every test starts on a new phone with cleared preferences, a
 * configuration answered by a made-up service, and the home screen as the place where dialogs
 * open. The stored count and time of earlier askings are written directly to set up a case, and
 * the calls that the phone recorded show what the code asked of it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { deviceChannel } from "@/channels/device";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import {
  backToAppFromNotificationSetting,
  getPushConfigFromServer,
  needShowPushGuideDialog,
  showPushGuideDialog,
  showPushGuideFirstInstallIfNeeded,
} from "@/common/manager/push_config_manager";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import type { ViewContext } from "@/toolkit/view_context";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const day = 86_400_000;
let phone: Phone;
let screen: HTMLElement;
let preferences: Preferences;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  preferences = await Preferences.instance();
  preferences.clear();
  phone.answer(deviceChannel.name, "isNotificationEnabled", false);
  // With a `min_stay_time` of 0 the active time holds nothing back. `max_toast_time` is left out,
  // so the built-in limit of 4 applies.
  const data = { min_stay_time: 0, interval: 3 };
  phone.respond("GET /qz_user/v1/config", ({ query }) => ({
    body: {
      code: 0,
      data: query.key === "open_push_privilege" ? data : { ios: { guide_title: "x" } },
    },
  }));
  await getPushConfigFromServer();
  // The fetch goes on after `getPushConfigFromServer` has ended. The stored text shows that the
  // reply was taken, since the variable is set before it is stored.
  await vi.waitUntil(() => preferences.getString("open_push_privilege"));
  ({ screen } = await showHome());
});

// Two askings at an interval of 3 make a pause of 6 days, so 5.9 is too early and 6.1 is due. Four
// askings are refused by the limit, however long ago the last one was.
test.each([
  [0, 0, true],
  [2, 5.9, false],
  [2, 6.1, true],
  [4, 100, false],
])("after %i times and %d days: %s", async (count, days, isDue) => {
  await preferences.setInt("dialog_show_times", count);
  await preferences.setInt("last_show_time", Date.now() - days * day);
  expect(await needShowPushGuideDialog()).toBe(isDue);
});

test("a new phone's id brings messages only to those who have not refused them", async () => {
  let deviceID = "";
  phone.answer(deviceChannel.name, "getDeviceInfo", () => ({ deviceID }));
  phone.answer(deviceChannel.name, "isNotificationEnabled", true);
  await showPushGuideFirstInstallIfNeeded(homeKey.context as ViewContext);
  // This refusal is made while the id is still empty, so it has to outlast the switching on that
  // follows the id.
  await AppSettingManager.instance.updateSettings({ enablePushNotification: false });
  const asked = () => phone.calls.filter(({ method }) => method === "getDeviceInfo").length;
  const before = asked();
  deviceID = "d1";
  await expect.poll(asked).toBeGreaterThan(before);
  // A setting that must stay as it is cannot be polled for, so the code after the id gets a moment
  // to do its work.
  await wait(20);
  expect(preferences.getBool("enablePushNotification")).toBe(false);
});

test("who allows notifications in the phone's settings has them on return", async () => {
  void showPushGuideDialog(homeKey.context as ViewContext);
  await expect.poll(() => screen.textContent).toContain("不错过任何重要通知");
  buttonOf(screen, "开启").click();
  await expect
    .poll(() => phone.calls.map(({ method }) => method))
    .toContain("gotoNotificationSetting");
  // The asking is counted before the dialog opens, whatever the learner then chooses.
  expect(preferences.getInt("dialog_show_times")).toBe(1);

  phone.answer(deviceChannel.name, "isNotificationEnabled", true);
  await backToAppFromNotificationSetting();
  await AppSettingManager.instance.getSettings();
  expect(AppSettingManager.instance.enablePushNotification).toBe(true);
});
