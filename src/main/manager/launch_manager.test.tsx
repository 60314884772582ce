import { beforeEach, expect, test } from "vitest";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { LaunchManager } from "@/main/manager/launch_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { platform } from "@/toolkit/platform";
import { platformChannel } from "@/toolkit/platform_channel";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const code = "MIRE-LO26-COFF-EE12";
let phone: Phone;
let screen: HTMLElement;
let clipboard = "";

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  (await Preferences.instance()).clear();
  phone.answer(platformChannel.name, "readClipboard", () => clipboard);
  phone.answer(platformChannel.name, "writeClipboard", ({ text }: { text: string }) => {
    clipboard = text;
  });
  ({ screen } = await showHome());
});

test("the first start on Android shows no notice, the agreement's update shows one", async () => {
  const preferences = await Preferences.instance();
  await LaunchManager.instance.launchDialogCheck();
  expect(screen.textContent).toBe("home");
  expect(preferences.getBool("app_launch_privacy_dialog_v2")).toBe(true);

  preferences.remove("app_launch_privacy_dialog_v2");
  void LaunchManager.instance.launchDialogCheck();
  await expect.poll(() => screen.textContent).toContain("隐私政策已更新");
  expect(preferences.getBool("app_launch_privacy_dialog_v2")).toBeUndefined();
  buttonOf(screen, "我知道了").click();
  await expect.poll(() => preferences.getBool("app_launch_privacy_dialog_v2")).toBe(true);
});

test("a copied redeem code is taken from the clipboard and its course offered", async () => {
  clipboard = `送你一门课 ${code} 快来学`;
  const check = LaunchManager.instance.clipboardDialogCheck();
  await expect.poll(() => screen.textContent).toContain("兑换课程，马上学习");
  expect(clipboard).toBe("");
  buttonOf(screen, "关闭").click();
  expect(await check).toBe(true);
});

test("a code that cannot be looked up is put back", async () => {
  clipboard = code;
  phone.network("none");
  expect(await LaunchManager.instance.clipboardDialogCheck()).toBe(false);
  expect(clipboard).toBe(code);
  phone.network("wifi");
});

test("a code that the service does not know is asked for once", async () => {
  clipboard = "ABCD-1234-ABCD-1234";
  for (let count = 0; count < 2; count++) await LaunchManager.instance.clipboardDialogCheck();
  const requests = phone.requests.filter(({ path }) => path === "/qz_pay/v1/redeem_code_info");
  expect([clipboard, requests.length]).toEqual(["", 1]);
});

test.each([
  ["an ordinary text", "下班一起吃饭"],
  ["the learner's own card", "送你一张vuva复活卡【0123456789A】"],
])("%s stays where it is", async (_, text) => {
  await (await Preferences.instance()).setString("invitation_code", "0123456789A");
  clipboard = text;
  expect(await LaunchManager.instance.clipboardDialogCheck()).toBe(false);
  expect(clipboard).toBe(text);
});

test("what the app itself has copied opens nothing", async () => {
  const shared = "打开【Mirelo英语】旅行口语 https://www.mirelo.example/s/coursepage 复制这段话";
  await QZClipboard.copy(shared);
  await LaunchManager.instance.clipboardDialogCheck();
  expect(await platform.readClipboard()).toBe(shared);
});
