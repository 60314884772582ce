/*
 * Tests the plan card against a simulated phone, by tapping its buttons and looking at the plan
 * requests it sends. The cases are about proposals that come late or not at all: the learner's own
 * choice must win, and saving must still work.
 */
import { beforeEach, expect, test } from "vitest";
import { buttonOf } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { showApp } from "@/toolkit/testing";
import { PlanCard } from "@/word/container/plan_card";
import { makeFeed, startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

/**
 * The bodies of the plan requests sent so far; polled, because saving is asynchronous.
 */
const plans = () =>
  phone.requests.filter(({ path }) => path.endsWith("/update_plan")).map(({ body }) => body);

test("who wants no reminder gets none, also when the proposals come later", async () => {
  // Holds back the proposals until `complete`, so that the reminder is switched off before they
  // arrive.
  const held = new Completer();
  phone.respond("GET /qz_user/v1/default_count", async (_, real) => {
    await held.promise;
    return real();
  });
  const { screen } = await showApp(<PlanCard manager={makeFeed()} />);
  buttonOf(screen, "19:00").click();
  await expect.poll(() => screen.textContent).toContain("不开提醒");
  buttonOf(screen, "不开提醒").click();
  await expect.poll(() => screen.textContent).toContain("已关闭");
  held.complete();
  await expect.poll(() => screen.textContent).toContain("完成天数");
  // The proposals are now on screen, and their time has not replaced the choice.
  expect(screen.textContent).toContain("已关闭");
  buttonOf(screen, "定计划，领奖金").click();
  // The second tap comes while the first save is running and must not send another plan.
  buttonOf(screen, "定计划，领奖金").click();
  await expect.poll(plans).toHaveLength(1);
  expect(plans()[0]).toMatchObject({ daily_count: "10", push_time: "", disable_push: "2" });
});

test("a plan can be saved while there is nothing to choose from", async () => {
  phone.respond("GET /qz_user/v1/default_count", { status: 500 });
  const feed = makeFeed();
  const { screen } = await showApp(<PlanCard manager={feed} />);
  phone.answer("platform", "requestPermission", "denied");
  buttonOf(screen, "定计划，领奖金").click();
  await expect.poll(plans).toHaveLength(1);
  // Without proposals no wheel sets a count, so the card has to fall back on a default above zero.
  expect(Number((plans()[0] as { daily_count: string }).daily_count)).toBeGreaterThan(0);
});
