import { beforeEach, expect, test, vi } from "vitest";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const settings = AppSettingManager.instance;
let phone: Phone;

async function useSystem(system: "android" | "ios"): Promise<void> {
  phone.platform = system;
  await platform.start(async () => false);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  return () => useSystem("android");
});

test("an iPhone's clipboard is looked at unasked only when service and learner allow it", async () => {
  await useSystem("ios");
  await QZClipboard.setData("口令");
  const remote = vi.spyOn(SettingManager.instance, "clipboardDetectEnable", "get");

  remote.mockReturnValue(false);
  expect(await QZClipboard.getData()).toBeNull();
  expect(await QZClipboard.getData({ manual: true })).toBe("口令");

  remote.mockReturnValue(true);
  const early = QZClipboard.getData();
  await settings.updateSettings({ clipboardDetectEnable: false });
  settings.loadCompleter.complete();
  expect(await early).toBeNull();

  await settings.updateSettings({ clipboardDetectEnable: true });
  expect(await QZClipboard.getData()).toBe("口令");
});

test("elsewhere the switches do not count, and an empty clipboard is none", async () => {
  await useSystem("android");
  await settings.updateSettings({ clipboardDetectEnable: false });
  await QZClipboard.setData("口令");
  expect(await QZClipboard.getData()).toBe("口令");
  await QZClipboard.setData("");
  expect(await QZClipboard.getData()).toBeNull();
});

test("what the app has copied is known as its own at the next start, and kept unreadable", async () => {
  await QZClipboard.copy("a link of hers");
  const next: string = "/src/common/util/clipboard_utils.ts?next";
  const { QZClipboard: later } = (await import(/* @vite-ignore */ next)) as {
    QZClipboard: typeof QZClipboard;
  };
  expect(await later.isOwn("a link of hers")).toBe(true);
  expect(await later.isOwn("a link of a friend's")).toBe(false);
  expect(JSON.stringify(localStorage)).not.toContain("a link of hers");
});
