import { beforeEach, expect, test } from "vitest";
import { buttonOf } from "@/main/testing_home";
import { showApp } from "@/toolkit/testing";
import { PlanCard } from "@/word/component/plan_card";
import { makeFeed, startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const save = "定计划，领奖金";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

const plans = () =>
  phone.requests.filter(({ path }) => path.endsWith("/update_plan")).map(({ body }) => body);

test("who wants no reminder gets none, also when the proposals come later", async () => {
  const release = phone.hold("GET /qz_user/v1/default_count");
  const { screen } = await showApp(<PlanCard manager={makeFeed()} />);
  buttonOf(screen, "19:00").click();
  await expect.poll(() => screen.textContent).toContain("不开提醒");
  buttonOf(screen, "不开提醒").click();
  await expect.poll(() => screen.textContent).toContain("已关闭");
  release();
  await expect.poll(() => screen.textContent).toContain("完成天数");
  expect(screen.textContent).toContain("已关闭");
  buttonOf(screen, save).click();
  buttonOf(screen, save).click();
  await expect.poll(plans).toHaveLength(1);
  expect(plans()[0]).toMatchObject({ daily_count: "10", push_time: "", disable_push: "2" });
});

test("there is no plan to save before there is something to choose from", async () => {
  phone.network("none");
  const { screen } = await showApp(<PlanCard manager={makeFeed()} />);
  await expect.poll(() => screen.textContent).toContain("网络不可用");
  expect(screen.textContent).not.toMatch(/\d完成/);
  expect(buttonOf(screen, save).ariaDisabled).toBe("true");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toMatch(/\d完成/);
  expect(buttonOf(screen, save).ariaDisabled).not.toBe("true");
});
