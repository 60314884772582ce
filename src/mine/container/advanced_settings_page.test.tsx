/*
 * Drives the testers' page inside the running home screen: a redirect that the phone refuses, a
 * change of environment that is first cancelled and then confirmed, and a region that is stored on
 * leaving. `beforeEach` fills the shared `phone`, `screen` and `preferences` and opens the page
 * anew, so no test builds on what another one stored.
 */
import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { logConfigChannel } from "@/channels/log_config";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

/**
 * The two names are the titles on the page, by which `switchOf` finds the switches, so they have
 * to change together with it.
 */
const redirect = "埋点重定向至验证平台";
const environment = "Dovra 环境";

let phone: Phone;
let screen: HTMLElement;
let preferences: Preferences;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  preferences = await Preferences.instance();
  preferences.clear();
  ({ screen } = await showHome());
  await open();
});

async function open(): Promise<void> {
  // Not awaited, since the promise settles when the page is closed; the poll below waits for the
  // page to appear instead.
  void openPage(pages.AdvancedSettingsPage({}), { mayRepeat: true });
  await expect.poll(() => switchOf(redirect)).toBeTruthy();
}

const switchOf = (name: string) =>
  screen.querySelector<HTMLElement>(`[role=switch][aria-label="${name}"]`);
const isOn = (name: string) => switchOf(name)?.ariaChecked;

test("events that the phone does not redirect put the switch back", async () => {
  phone.answer(logConfigChannel.name, "setLogServerAddress", false);
  switchOf(redirect)?.click();
  await expect.poll(() => screen.textContent).toContain("切换失败");
  // While the toast is up, the switch still shows what was asked for; only afterwards does it go
  // back.
  expect(isOn(redirect)).toBe("true");
  await expect.poll(() => isOn(redirect)).toBe("false");
});

test("another environment is stored, and the app ended, only after a confirmation", async () => {
  // Counts the calls that the phone has recorded.
  const closings = () => phone.calls.filter(({ method }) => method === "closeApp").length;
  switchOf(environment)?.click();
  await expect.poll(() => screen.textContent).toContain("开启 Dovra 环境需要注销");
  expect(isOn(environment)).toBe("true");
  buttonOf(screen, "取消").click();
  await expect.poll(() => isOn(environment)).toBe("false");
  // Undefined rather than false shows that cancelling wrote nothing at all.
  expect(preferences.getBool("dovraEnabled")).toBeUndefined();

  switchOf(environment)?.click();
  await expect.poll(() => screen.textContent).toContain("开启 Dovra 环境需要注销");
  buttonOf(screen, "确认").click();
  await expect.poll(closings).toBe(1);
  expect(preferences.getBool("dovraEnabled")).toBe(true);
});

test("the region is kept when the page is left", async () => {
  await userEvent.fill(screen.querySelector("input") as HTMLInputElement, "203.0.113.9");
  // The page stores the region when it is disposed, so leaving it is what starts the write; nobody
  // waits for that write, hence the poll.
  homeKey.context?.navigator.pop();
  await expect.poll(() => preferences.getString("fake_ip")).toBe("203.0.113.9");
});
