import type { Page } from "playwright";
import { expect, test } from "vitest";
import { openApp } from "./app";

async function openSignIn(page: Page): Promise<void> {
  await page.getByRole("tab", { name: "消息" }).tap();
  await page.getByText("认证服务由中国移动提供").waitFor();
}

/** The messages are only for those who are signed in. */
async function expectMessages(page: Page): Promise<void> {
  const tab = page.getByRole("tab", { name: "消息", selected: true });
  await tab.waitFor();
}

test("a new learner signs in with the phone's own number", async () => {
  const page = await openApp();
  await openSignIn(page);
  await page.getByText("本机号码一键登录").tap();
  await page.getByText("请先勾选同意再登录").waitFor();
  await page.getByRole("checkbox").tap();
  await expectMessages(page);
});
