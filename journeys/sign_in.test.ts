import type { Page } from "playwright";
import { expect, test } from "vitest";
import { openApp } from "./app";

const openMessages = (page: Page) => page.getByRole("tab", { name: "消息" }).tap();
/** Without its badge. */
const shownTab = async (page: Page) =>
  (await page.getByRole("tab", { selected: true }).innerText()).split("\n")[0];

test("a new learner signs in with the phone's own number, once she has agreed", async () => {
  const page = await openApp();
  await openMessages(page);
  await page.getByRole("button", { name: "本机号码一键登录" }).tap();
  await page.getByText("请先勾选同意再登录").waitFor();
  await page.getByRole("checkbox").tap();
  await expect.poll(() => shownTab(page)).toBe("消息");

  await page.reload();
  await openMessages(page);
  await expect.poll(() => shownTab(page)).toBe("消息");
});

test("a learner who will not use the phone's own number signs in with a code", async () => {
  const page = await openApp();
  await openMessages(page);
  await page.getByText("其他手机号码登录").tap();
  await page.getByLabel("请输入手机号").pressSequentially("139 0013 9000");
  await page.getByText("发送验证码").tap();
  await page.getByText(/^5\ds$/).waitFor();
  await page.getByRole("checkbox").tap();
  await page.getByLabel("请输入验证码").pressSequentially("1234");
  await expect.poll(() => shownTab(page)).toBe("消息");

  await page.reload();
  await openMessages(page);
  await expect.poll(() => shownTab(page)).toBe("消息");
});
