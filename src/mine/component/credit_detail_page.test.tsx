/*
 * Runs the points page through five prepared answers and records the end of the year each request
 * asks for. The ends show whether the page repeated a year or went further back.
 */
import { expect, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../demo/phone/phone";

const day = { date: 1_600_000_000, bonus_point: [{ name: "视频对话", amount: 30 }] };

test("a year whose request fails is asked for again, one without entries is not", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  // Holds the end of each requested period in seconds, in the order of the requests.
  const years: number[] = [];
  const failed = { code: 1001, msg: "请重试" };
  const answered = (...details: unknown[]) => ({ code: 0, data: { details } });
  // In turn: the first year fails, then is empty, the year before has a day, and the third fails
  // and then is empty.
  const replies = [failed, answered(), answered(day), failed, answered()];
  phone.respond("GET /qz_rtc/v1/my_bonus_point/detail", ({ query }) => {
    years.push(Number(query.to));
    return { body: replies.shift() };
  });
  void openPage(pages.CreditDetailContainerPage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("点击屏幕重试");
  await expect.poll(() => screen.textContent).toContain("暂无数据，点击屏幕刷新");
  // The failed request was repeated without a tap. An empty year waits for one.
  expect(years).toHaveLength(2);
  buttonOf(screen, "暂无数据，点击屏幕刷新").click();
  for (const count of [3, 4, 5]) {
    await expect.poll(() => years).toHaveLength(count);
    await expect.poll(() => screen.textContent).toContain("点击加载更多");
    // The fifth answer is the last one prepared, so nothing is tapped after it.
    if (count < 5) buttonOf(screen, "点击加载更多").click();
  }
  // The newest points also come to a phone whose clock is days behind.
  expect(years[0]).toBeGreaterThan(Date.now() / 1000 + 7 * 24 * 3600);
  // The distance from the first end in whole years: 63,072,000 seconds give 2. A repeated number
  // is a year asked for again after its failure.
  const yearsBack = years.map((end) => Math.round(((years[0] ?? 0) - end) / (365 * 24 * 3600)));
  expect(yearsBack).toEqual([0, 0, 1, 2, 2]);
});
