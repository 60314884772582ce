import type { Page } from "playwright";
import { expect, test } from "vitest";
import type { Phone } from "../demo/phone/phone";
import { openApp } from "./app";

const tabs = ["课程", "背单词", "练口语", "消息", "我的"];
const tabIn = (page: Page, name: string) => page.getByRole("tab", { name, exact: true }).last();
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** A tap that comes as soon as a page has closed is none. */
async function choose(page: Page, name: string): Promise<void> {
  const tab = tabIn(page, name);
  while ((await tab.getAttribute("aria-selected")) !== "true") {
    await tab.tap();
    await page.waitForTimeout(500);
  }
}

/** The lines on the tabs, once all has come. Times and who is online change by themselves. */
async function look(page: Page, names = tabs): Promise<string[]> {
  const seen = new Set<string>();
  for (const name of names) {
    await tabIn(page, "我的").waitFor();
    if ((await tabIn(page, name).count()) === 0) continue;
    await choose(page, name);
    if (name === "背单词") {
      await page
        .getByText(/定计划，领奖金|已掌握，不再出现|加载失败/)
        .first()
        .waitFor();
    }
    let text = "";
    for (let last; text === "" || text !== last;) {
      last = text;
      await page.waitForTimeout(700);
      await page.waitForFunction(() => window.phone?.repliesToCome === 0);
      text = await page.locator(".app").innerText();
    }
    for (const line of text.split("\n")) seen.add(line.replace(/^\[.*?\]/, "").trim());
  }
  return [...seen].filter((line) => !/\d:\d\d$/.test(line));
}

interface Learner {
  number: string;
  name: string;
}

/** Ends once her profile is there, since it tells which tabs she has. */
async function signIn(page: Page, { number, name }: Learner): Promise<void> {
  await choose(page, "我的");
  await shown(page, "登录").tap();
  await page.getByText("其他手机号码登录").tap();
  await page.getByLabel("请输入手机号").fill(number);
  await page.getByText("发送验证码").tap();
  const agreement = page.getByRole("checkbox");
  if (await agreement.isVisible()) await agreement.tap();
  await page.getByLabel("请输入验证码").pressSequentially("1234");
  await shown(page, name).waitFor();
}

const setNetwork = (page: Page, type: "none" | "wifi") =>
  page.evaluate((network) => window.phone?.network(network), type);

/** The service knows the session no more, and the phone tells the app. */
function expire(page: Page): Promise<void> {
  return page.evaluate(() => {
    localStorage.removeItem("phone/signed_in_account");
    const event = { method: "session_expired_event" };
    window.phone?.emit("com.qz.mirelo/account_plugin_event", event);
  });
}

const without = (lines: string[], others: string[]) =>
  lines.filter((line) => !others.includes(line));

test(
  "what a learner leaves on the phone is there for her alone",
  { timeout: 240_000 },
  async () => {
    const phoneSetup = (phone: Phone) => {
      phone.answer("platform", "permissionStatus", "granted");
    };
    const her = { number: "13800138000", name: "小米粒" };
    const next = { number: "13900139009", name: "用户9009" };
    const newPhone = await openApp({ phoneSetup });
    await signIn(newPhone, next);
    const newLook = await look(newPhone);

    const page = await openApp({ phoneSetup });
    await signIn(page, her);
    await choose(page, "背单词");
    await page.getByText("定计划，领奖金").tap();
    await choose(page, "练口语");
    await shown(page, "下一关").last().tap();
    await choose(page, "消息");
    await page.getByText("Amara").tap();
    await page.getByLabel("输入想说的话").fill("See you at nine");
    await page.getByLabel("返回").tap();
    const hers = without(await look(page), newLook);
    expect(hers).toEqual(
      expect.arrayContaining(["日常生活：每日计划背10个", "第 9 关：今晚谁做饭", "Amara"]),
    );

    await setNetwork(page, "none");
    await expire(page);
    // The messages would ask her to sign in.
    const left = await look(
      page,
      tabs.filter((name) => name !== "消息"),
    );
    expect(without(hers, left)).toEqual(hers);

    await setNetwork(page, "wifi");
    await signIn(page, next);
    expect(without(await look(page), newLook)).toEqual([]);

    await expire(page);
    await signIn(page, her);
    expect(without(hers, await look(page))).toEqual([]);
    await choose(page, "消息");
    await page.getByText("Amara").tap();
    const draft = page.getByLabel("输入想说的话");
    await expect.poll(() => draft.inputValue()).toBe("See you at nine");
  },
);
