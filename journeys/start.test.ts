import { expect, test } from "vitest";
import { openApp } from "./app";

test("the app opens with its five tabs", async () => {
  const page = await openApp();
  const texts = (await page.locator(".app").innerText()).split(/\s+/);
  expect(texts).toEqual(expect.arrayContaining(["课程", "背单词", "练口语", "消息", "我的"]));
});
