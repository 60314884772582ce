/*
 * Tests the device plugin against the demo phone, which can give odd answers, emit events and
 * change the app's lifecycle. The plugin is one shared instance, so its state passes from test to
 * test. The notification test uses up `pushDialogCompleter`, and the last test therefore sets a
 * new one before it listens.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { deviceChannel, deviceEvents } from "@/channels/device";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { ClientAbTestHelper } from "@/common/util/client_ab_test_helper";
import { homeShown } from "@/common/util/home_key";
import { openPageByUrl, showFeedbackReplayDialog } from "@/common/util/upper_services";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const plugin = DevicePlugin.instance;
let phone: Phone;

/**
 * `platform` learns the system when it starts, so the phone's value matters only during that call.
 * It is put back right after, while `platform` goes on reporting the system asked for.
 */
async function useSystem(system: "android" | "ios"): Promise<void> {
  phone.platform = system;
  await platform.start(async () => false);
  phone.platform = "android";
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await useSystem("android");
});

test("the phone keeps its ids and knows its free space", async () => {
  const info = await plugin.getDeviceInfo();
  expect(info.deviceID).toMatch(/^\d+$/);
  expect(info.userID).toMatch(/^\d+$/);
  // A second request must give the same ids, not new ones.
  expect(await plugin.getDeviceInfo()).toEqual(info);
  expect(await plugin.getFreeDiskSpace()).toBeGreaterThan(1_000_000);
});

test("odd replies of the host become the defaults, or errors where there is none", async () => {
  const answer = (method: string, value: unknown) =>
    phone.answer(deviceChannel.name, method, value);
  // A list is no map and gives an empty info; 0.5 is no whole number of bytes and gives 0. The
  // version code has no default, so a number in place of text rejects.
  answer("getDeviceInfo", ["7"]);
  answer("getFreeDiskSpace", 0.5);
  answer("getVersionCode", 3);
  expect(await plugin.getDeviceInfo()).toEqual({});
  expect(await plugin.getFreeDiskSpace()).toBe(0);
  await expect(plugin.getVersionCode()).rejects.toThrow(TypeError);
});

test("notifications that start the app wait until it can open what they name", async () => {
  const opened: string[] = [];
  // Taken before the events come, because the plugin lets go of it once it completes.
  const prompt = plugin.pushDialogCompleter;
  plugin.listenEventChannel();
  phone.emit(deviceEvents, { method: "pushWithOpenUrl", args: "mirelo://course?id=1" });
  phone.emit(deviceEvents, { method: "showFeedbackReplayDialog" });
  phone.emit(deviceEvents, { method: "pushWithOpenUrl" });
  phone.emit(deviceEvents.name, { method: "somethingNew" });
  phone.emit(deviceEvents, { method: "iOSSystemPushDialogDisappeared" });
  // The second report finds no completer any more and must do nothing.
  phone.emit(deviceEvents, { method: "iOSSystemPushDialogDisappeared" });
  await prompt?.promise;
  expect(plugin.pushDialogCompleter).toBeUndefined();

  // The services are filled only now, after the events have been handled. The earlier calls must
  // have been kept and must run in the order of their events, once the main page is shown.
  showFeedbackReplayDialog.fill(async () => void opened.push("reply"));
  openPageByUrl.fill(async (url, { enterFrom }) => void opened.push(`${enterFrom} ${url}`));
  homeShown.complete();
  await expect.poll(() => opened).toHaveLength(3);
  // The notification without a link is still passed on; the unknown event has left nothing.
  expect(opened).toEqual(["notification mirelo://course?id=1", "reply", "notification "]);
});

test("only iPhones are told apart by age", async () => {
  // On Android the answer is false whatever the version.
  expect(await plugin.isIOS14()).toBe(false);
  await useSystem("ios");
  expect(await plugin.isIOS14()).toBe(true);
});

test("a tester's choice of the first tab comes before the host's", async () => {
  // The host's "no" holds only as long as no choice is stored.
  phone.answer(deviceChannel.name, "launchTabAtMachine", "no");
  expect(await plugin.launchTabAtMachine()).toBe("no");
  const preferences = await Preferences.instance();
  await preferences.setString("at_machine", "yes");
  expect(await plugin.launchTabAtMachine()).toBe("yes");
  preferences.remove("at_machine");
  // The helper keeps the choice it has loaded, even after the stored one is gone.
  expect(ClientAbTestHelper.instance.tabAtMachine).toBe("yes");
});

test("a host that never tells of the system's question keeps no dialog away for ever", async () => {
  // Only the clock and the timeouts are faked, so the plugin's periodic check can be moved on by
  // hand.
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const prompt = (plugin.pushDialogCompleter = new Completer());
  plugin.listenEventChannel();
  // Four rounds of five seconds pass while the app is inactive, and none may end the wait. The
  // first round after it has resumed does.
  phone.lifecycle("inactive");
  await vi.advanceTimersByTimeAsync(20_000);
  expect(prompt.isCompleted).toBe(false);
  phone.lifecycle("resumed");
  await vi.advanceTimersByTimeAsync(5000);
  expect(prompt.isCompleted).toBe(true);
});
