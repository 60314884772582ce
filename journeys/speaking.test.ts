import type { Locator, Page } from "playwright";
import { expect, test } from "vitest";
import { openApp } from "./app";

/** Has the clock run ten times as fast until something shows. The recorder cannot do more. */
async function passUntil(page: Page, sight: Locator): Promise<void> {
  const shown = sight.filter({ visible: true }).first();
  for (let steps = 0; steps < 400 && !(await shown.isVisible()); steps++) {
    await page.clock.fastForward(500);
    await page.waitForTimeout(50);
  }
  await shown.waitFor();
}

const patience = { timeout: 240_000 };

/** The app of a learner who may film, with partners who read well. */
async function openSpeaking() {
  const page = await openApp({
    phoneSetup: (phone) => {
      localStorage.setItem("phone/signed_in_account", "12000001");
      phone.answer("platform", "permissionStatus", "granted");
      phone.partner.reads(() => 90);
    },
  });
  await page.clock.install();
  await page.reload();
  const text = (content: string) => page.getByText(content, { exact: true });
  return {
    page,
    text,
    tap: (content: string) => text(content).filter({ visible: true }).last().tap(),
    tapLabel: (label: string) => page.getByLabel(label, { exact: true }).last().tap(),
    /** In real time: the camera takes a moment to start. */
    meet: () => page.getByText("英文字幕已打开").waitFor({ timeout: 40_000 }),
  };
}

test("a dialogue that ends without a network counts after a restart", patience, async () => {
  const { page, tap, meet } = await openSpeaking();
  await tap("真人闪聊");
  await tap("立即挑战");
  await meet();
  await page.evaluate(() => {
    for (const path of ["/qz_rtc/v1/end_chat", "/api/v1/game/end"]) {
      window.phone?.respond(`POST ${path}`, { status: 504 });
    }
  });
  await passUntil(page, page.getByText("自由聊天倒计时"));
  await page.reload();
  await page.getByRole("tab", { name: "我的" }).tap();
  await tap("口语学习记录");
  await expect.poll(() => page.getByText("闪聊 1/3 次").isVisible()).toBe(true);
});

test("a learner speaks with somebody, makes friends, and one calls her", patience, async () => {
  const { page, text, tap, tapLabel, meet } = await openSpeaking();

  await page.getByRole("tab", { name: "我的" }).tap();
  await tap("找朋友");
  // The cards come in. The one on top likes her already.
  await page.getByLabel("喜欢", { exact: true }).waitFor();
  await page.clock.runFor(1000);
  await tapLabel("喜欢");
  const mutual = page.getByText("也喜欢了你");
  const friend = (await mutual.innerText()).replace(" 也喜欢了你", "");
  await tap("发消息");
  await page.getByLabel("输入想说的话").fill("Nice to meet you!");
  await tap("发送");
  await mutual.waitFor({ state: "detached" });
  await tapLabel("返回");

  await page.getByRole("tab", { name: "练口语" }).tap();
  await tap("真人闪聊");
  await tap("立即挑战");
  await meet();
  await passUntil(page, text("恭喜获得1星"));
  await tapLabel("关闭");
  await tap("更多操作");
  await tap("加为好友");
  await tap("知道了");
  await tap("取消");
  await tapLabel("关闭");
  await tap("结束");
  await tapLabel("关闭");
  await tap("离开");

  await page.getByRole("tab", { name: "消息" }).tap();
  const row = page.getByRole("button", { name: friend }).first();
  expect(await row.innerText()).toContain(friend);
  await page.evaluate(() => window.phone?.im.invite("10001"));
  await text("邀请你聊英文").waitFor();
  await tap("立刻闪聊");
  await meet();
  await passUntil(page, text("该我说"));
});
