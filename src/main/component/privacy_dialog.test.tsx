/*
 * Walks through the privacy notice on a demo phone: showing it turns clipboard reading on, its
 * tick asks before turning that off, and a request to go back leaves it open until its button is
 * tapped.
 */
import { beforeEach, expect, test } from "vitest";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { PrivacyDialog } from "@/main/component/privacy_dialog";
import { buttonOf, showHome } from "@/main/testing_home";
import { startPhone } from "../../../demo/phone/phone";

const settings = AppSettingManager.instance;
let screen: HTMLElement;

beforeEach(async () => {
  await startPhone({ frame: false });
  ({ screen } = await showHome());
  await settings.getSettings();
  // Starts from off, so that the later true comes from the notice.
  await settings.updateSettings({ clipboardDetectEnable: false });
});

/**
 * Looked up anew at each call, because it is null until the notice is on the screen.
 */
const tick = () => screen.querySelector<HTMLElement>("[role=checkbox]");

async function tapTick(): Promise<void> {
  await expect.poll(tick).not.toBeNull();
  tick()?.click();
}

/**
 * Also waits until the text is gone, so that the question has closed before the test goes on.
 */
async function choose(text: string): Promise<void> {
  await expect.poll(() => screen.textContent).toContain(text);
  buttonOf(screen, text).click();
  await expect.poll(() => screen.textContent).not.toContain(text);
}

test("the notice turns the clipboard on, lets the learner turn it off, and only its button closes it", async () => {
  const { context } = homeKey;
  const answer = showCommonDialog({ context, child: <PrivacyDialog showClipboardDetectSwitch /> });
  await expect.poll(() => settings.isClipboardOpen).toBe(true);

  await tapTick();
  await choose("暂不关闭");
  expect([tick()?.ariaChecked, settings.isClipboardOpen]).toEqual(["true", true]);

  await tapTick();
  await choose("确认关闭");
  await expect.poll(() => tick()?.ariaChecked).toBe("false");
  await expect.poll(() => settings.isClipboardOpen).toBe(false);

  // The notice refuses to be popped, so its button is still there to be tapped.
  await context?.navigator.maybePop();
  buttonOf(screen, "我知道了").click();
  expect(await answer).toBe("我知道了");
});
