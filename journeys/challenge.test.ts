import { expect, test } from "vitest";
import { openApp } from "./app";

test("a learner plays her part in a scene, and sees herself in it also the next day", async () => {
  const page = await openApp({
    phoneSetup: (phone) => {
      phone.answer("platform", "permissionStatus", "granted");
    },
  });
  const openChallenge = async () => {
    await page.getByRole("tab", { name: "我的" }).waitFor();
    await page.evaluate(() => {
      const args = "plorbkit1555://DuetChallengePage?lessonId=1201";
      window.phone?.emit("com.qz.mirelo/device_plugin_event", { method: "pushWithOpenUrl", args });
    });
  };
  await openChallenge();
  await page.getByLabel("挑战赢红包").tap({ timeout: 30_000 });
  const packets = page.getByLabel("拆红包");
  await packets.last().tap({ timeout: 120_000 });
  await expect.poll(() => packets.count(), { timeout: 10_000 }).toBe(1);
  await packets.tap();
  await page.getByText("挑战成功：").waitFor();
  await page.getByText("Can I have a latte, please?").waitFor();

  await page.reload();
  await openChallenge();
  await page.getByText("挑战成功：").waitFor({ timeout: 30_000 });
  await page.getByText("Can I have a latte, please?").waitFor();
}, 240_000);
