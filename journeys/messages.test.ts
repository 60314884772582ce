import { expect, test } from "vitest";
import { openApp } from "./app";

test("a learner writes with a friend, and the badge tells what others have written", async () => {
  const page = await openApp();
  const tab = page.getByRole("tab", { name: "消息" });
  const unread = async () => Number((await tab.textContent())?.replace("消息", ""));
  const row = (text: string) => page.getByRole("button", { name: text }).first();
  const say = (friend: string, text: string) =>
    page.evaluate((args) => window.phone?.im.say(...args), [friend, text] as const);

  await tab.tap();
  await page.getByRole("checkbox").tap();
  await page.getByRole("button", { name: "本机号码一键登录" }).tap();
  await row("小鹿不迷路").waitFor();
  await say("10001", "Hi! Are you there?");
  // She has written once before.
  await expect.poll(() => row("Hi! Are you there?").innerText()).toMatch(/^2\n/);
  const others = (await unread()) - 2;

  await row("Hi! Are you there?").tap();
  await page.getByLabel("输入想说的话").fill("Yes, I am!");
  await page.getByText("发送", { exact: true }).tap();
  await page.getByText("Yes, I am!").waitFor();
  await say("10001", "See you at eight, then.");
  await page.getByText("See you at eight, then.").filter({ visible: true }).waitFor();
  await page.getByLabel("返回").tap();
  await row("See you at eight, then.").waitFor();
  await expect.poll(unread).toBe(others);

  await say("10007", "今晚练口语吗？");
  await row("今晚练口语吗？").waitFor();
  await expect.poll(unread).toBe(others + 1);
});

test("the service is heard: its notice is among the others, and its dialog leads on", async () => {
  const page = await openApp({
    phoneSetup: () => localStorage.setItem("phone/signed_in_account", "12000001"),
  });
  const tell = (...args: [string, Record<string, string>?, number?]) =>
    page.evaluate((notice) => window.phone?.im.notice(...notice), args);
  await page.getByRole("tab", { name: "消息" }).tap();
  await page.getByRole("button", { name: "小鹿不迷路" }).first().waitFor();
  await tell("本周话题上线了");
  await page.getByRole("button", { name: "本周话题上线了" }).waitFor();
  await tell(
    "今晚十点维护",
    { buttons: "知道了,设置", schema: ",plorbkit1555://SettingsPage" },
    20023,
  );
  await page.getByText("今晚十点维护").waitFor();
  await page.getByRole("button", { name: "设置" }).tap();
  await expect.poll(() => page.getByText("退出登录").isVisible()).toBe(true);
});
