/*
 * Shows the page for a finished book with a made-up feed and reads its text, once with the
 * scholarship and once with reviewModeEnabled on. The phone answers the requests, so it has to be
 * started before the words are.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { SettingManager } from "@/common/manager/setting_manager";
import { showApp } from "@/toolkit/testing";
import { LearnFinishedPage } from "@/word/component/learn_finished_page";
import { makeFeed, startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone, { isSignedIn: true });
});

async function show() {
  const feed = makeFeed();
  Object.assign(feed.learningRecord, { totalDays: 7, hasLearntCnt: 63 });
  const { screen } = await showApp(<LearnFinishedPage manager={feed} />);
  // Gives back a function, so that a poll reads the page anew each time. Without white space,
  // numbers and labels can be matched as one string.
  return () => screen.innerText.replace(/\s+/g, "");
}

test("the end of a book shows what the learner has reached, and her newest scholarship", async () => {
  // The amount is in hundredths, so 2005 appears as 20.05. The answer is set before the page is
  // shown, in time for its request.
  const body = { code: 0, data: { balance: 0, scholarship: 2005 } };
  phone.respond("GET /qz_pay/v1/balance", { body });
  const text = await show();
  await expect.poll(text).toContain("20.05奖学金7坚持天数63累计完成");
});

test("nothing is said of money while the app is under review", async () => {
  const review = vi.spyOn(SettingManager.instance, "reviewModeEnabled", "get");
  review.mockReturnValue(true);
  const text = await show();
  expect(text()).toContain("恭喜学完本词书7坚持天数63累计完成");
  // The setting manager is shared, so the getter would otherwise stay replaced for whatever runs
  // next.
  review.mockRestore();
});
