import { expect, test } from "vitest";
import { openApp } from "./app";

test("a learner plans her words, answers, and goes on where she was", async () => {
  const page = await openApp();
  const tab = page.getByRole("tab", { name: "背单词" });
  /** The card on screen, once it is the one with this word. */
  const card = (word: string) =>
    page.locator(".pager.y > div > .fill:not([inert])", { hasText: word });
  const feed = page.locator(".pager.y", { hasText: "neighbor" });
  const counts = page.getByRole("button", { name: "集中复习" });

  await tab.tap();
  await page.getByText("定计划，领奖金").tap();
  await page.getByText("不允许").tap();
  await card("breakfast").getByText("午餐").tap();
  await card("breakfast").getByText("I usually have eggs for breakfast.").waitFor();
  await page.getByText("我懂了， 去做题").tap();
  await card("breakfast").getByText("早餐").tap();
  await card("breakfast").waitFor({ state: "detached" });

  await feed.press("ArrowDown");
  await card("neighbor").getByText("已掌握，不再出现").tap();
  await page.getByText("我已掌握").tap();
  await card("neighbor").waitFor({ state: "detached" });
  await feed.press("ArrowUp");
  await card("neighbor").getByText("撤销").tap();
  await card("neighbor").getByText("邻居").waitFor();
  await expect.poll(() => counts.innerText()).toMatch(/2\s*计划学习\s*10/);

  // Nobody has noticed yet that the connection is dead.
  await page.evaluate(() => {
    window.phone?.respond("POST /qz_user/v1/word_choice", () => new Promise(() => {}));
  });
  await feed.press("ArrowDown");
  await card("borrow").getByText("借入").tap();
  await card("borrow").waitFor({ state: "detached" });
  await page.reload();
  await tab.tap();
  await card("kitchen").waitFor();
  await expect.poll(() => counts.innerText()).toMatch(/3\s*计划学习\s*10/);
});
