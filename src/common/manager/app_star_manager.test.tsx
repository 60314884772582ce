/*
 * Puts the star question to a simulated phone and its home screen, and checks the service's reply,
 * the stored preferences and the text on the screen together. Every test starts with cleared
 * preferences and a reply without data, so a question exists only where the test brings one in.
 */
import { beforeEach, expect, test } from "vitest";
import { AppStarManager } from "@/common/manager/app_star_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const yesterday = Date.now() - 24 * 3_600_000;
const question = { text: "喜欢就夸夸我", version: 3, time: yesterday };
let phone: Phone;
let screen: HTMLElement;
let preferences: Preferences;

const storedVersion = () => JSON.parse(preferences.getString("app_star_info") ?? "{}").version;
const answer = (data: unknown) =>
  phone.respond("GET /qz_course/v1/praise_pop_window_config", { body: { code: 0, data } });

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  preferences = await Preferences.instance();
  preferences.clear();
  answer(null);
  ({ screen } = await showHome());
});

test("a question is put once, on a later day than it came", async () => {
  // The first check finds nothing stored and shows nothing. It stores the reply in the background,
  // hence the poll.
  answer(question);
  await AppStarManager.checkAndShowAppStarDialogIfNeeded(false);
  await expect.poll(storedVersion).toBe(3);
  expect(screen.textContent).toBe("home");

  // Not awaited yet: the check ends only when the dialog is answered, so waiting here would block
  // the click below.
  const check = AppStarManager.checkAndShowAppStarDialogIfNeeded(false);
  await expect.poll(() => screen.textContent).toContain("喜欢就夸夸我");
  buttonOf(screen, "下次再说").click();
  await check;
  await AppStarManager.checkAndShowAppStarDialogIfNeeded(false);
  await expect.poll(() => screen.textContent).toBe("home");
});

test.each([
  ["one of today", { ...question, time: Date.now() }],
  ["one of tomorrow", { ...question, time: Date.now() + 24 * 3_600_000 }],
  ["one without a version", { text: "x", time: yesterday }],
])("%s waits", async (_, stored) => {
  // Today's date, a future date and a record that readInfo rejects must all keep the dialog away.
  await preferences.setString("app_star_info", JSON.stringify(stored));
  await AppStarManager.checkAndShowAppStarDialogIfNeeded(false);
  expect(screen.textContent).toBe("home");
});

test("beside a redeem dialog the question waits for another start", async () => {
  await preferences.setString("app_star_info", JSON.stringify(question));
  await AppStarManager.checkAndShowAppStarDialogIfNeeded(true);
  // The flag stays unset, so the question is still due.
  expect(preferences.getBool("app_star_info_shown_3")).toBeUndefined();
});
