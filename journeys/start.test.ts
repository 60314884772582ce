import type { Page } from "playwright";
import { expect, test } from "vitest";
import { openApp } from "./app";

const tabs = (page: Page) =>
  page.getByRole("tab").evaluateAll((found) => found.flatMap((tab) => tab.ariaLabel ?? []));

test("the app opens with its tabs, that of the courses only for those who have some", async () => {
  const page = await openApp();
  expect(await tabs(page)).toEqual(["背单词", "练口语", "消息", "我的"]);
  await page.evaluate(() => localStorage.setItem("phone/signed_in_account", "12000001"));
  await page.reload();
  await expect.poll(() => tabs(page)).toEqual(["课程", "背单词", "练口语", "消息", "我的"]);
});
