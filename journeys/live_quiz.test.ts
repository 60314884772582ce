import type { Page } from "playwright";
import { expect, test } from "vitest";
import type { Phone } from "../demo/phone/phone";
import { quizzes } from "../demo/service/content/quizzes";
import { HeroEvent } from "../demo/service/hero_event";
import { openApp } from "./app";

const answers = new Map(quizzes.flat().map(({ text, options, answer }) => [text, options[answer]]));

/** From the wallet's card to the lobby, on a clock that the test can set forward. */
async function openLobby(phoneSetup: (phone: Phone) => void): Promise<Page> {
  const page = await openApp({ phoneSetup });
  await page.clock.install();
  await page.reload();
  await page.getByRole("tab", { name: "我的" }).tap();
  await page.getByText("奖学金", { exact: true }).filter({ visible: true }).tap();
  await page.getByText("去参加").tap();
  return page;
}

/** Sets the clock forward to a time of the event, however long the steps before have taken. */
async function passTo(page: Page, timeOf: (event: HeroEvent) => number): Promise<void> {
  const now = await page.evaluate(() => Date.now() + (window.phone?.serviceAhead ?? 0));
  await page.clock.fastForward(Math.max(timeOf(HeroEvent.at(now)) - now, 0));
}

/** Runs in the page. */
const countVerdicts = (count: number) =>
  window.phone?.calls.filter((call) => JSON.stringify(call).includes("hero_post_answer")).length ===
  count;

const patience = { timeout: 120_000 };

test(
  "a learner wins a live quiz, although the network is gone for a question",
  patience,
  async () => {
    const page = await openLobby((phone) => {
      localStorage.setItem("phone/signed_in_account", "12000001");
      phone.startQuizIn(8000);
    });
    await page.getByText("往期错题回顾").first().waitFor();
    await passTo(page, (event) => event.startOf(1));

    for (let place = 1; place <= 8; place++) {
      await page.getByText(`第${place}题 · 共8题`).waitFor();
      await page.getByText(`第${place - 1}题 · 共8题`).waitFor({ state: "detached" });
      const texts = await page.locator(".text").allTextContents();
      const answer = texts.map((text) => answers.get(text)).find(Boolean) ?? "";
      if (place === 3) await page.evaluate(() => window.phone?.network("none"));
      await page.getByRole("button", { name: answer, exact: true }).tap();
      if (place === 3) {
        await page.waitForFunction(() => window.phone?.requests.at(-1)?.path.endsWith("/3/answer"));
        await page.evaluate(() => window.phone?.network("wifi"));
      }
      await page.waitForFunction(countVerdicts, place);
      await passTo(page, (event) => event.endOf(place) + 100);
      await passTo(page, (event) => event.startOf(place + 1) - 600);
    }

    expect(await page.getByText("人通关").innerText()).toMatch(/^\d+人通关\s赢得¥[\d.]+奖金$/);
    await page.getByRole("button", { name: "关闭" }).last().tap();
    await page.getByRole("button", { name: "我的奖学金" }).tap();
    // It comes where the last button was: tapped at once, it would be the end of a double tap.
    await page.waitForTimeout(500);
    await page.getByText("明细").last().tap();
    await page.getByText("vuva闯关奖金").waitFor();
  },
);

test("who comes late to a live quiz watches the others", async () => {
  const page = await openLobby((phone) => {
    phone.startQuizIn(0);
    phone.serviceAhead += 48_000;
  });
  await page.getByRole("button", { name: "进入观战" }).tap();
  expect(
    await page
      .getByText(/^第\d题/)
      .first()
      .innerText(),
  ).toMatch(/第[3-7]题/);
  await page.getByRole("button", { name: "返回" }).last().tap();
  await page.getByText("答题进行中").tap();
  await page
    .getByText(/^第\d题/)
    .first()
    .waitFor();
  expect(await page.getByText("你迟到了").count()).toBe(0);
});
