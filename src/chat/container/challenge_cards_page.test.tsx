/*
 * Runs the page with the topic cards against a simulated phone and checks how it reacts to the
 * network, a logout, a low screen and a late device answer. The phone is reset before each test; a
 * test then changes one condition and polls the screen until the page has caught up. Where
 * something must not appear, a fixed wait takes the place of polling.
 */
import { beforeEach, expect, test } from "vitest";
import { deviceChannel } from "@/channels/device";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { ChallengeCardsPage } from "@/chat/container/challenge_cards_page";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { buttonOf } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { nextFrame, showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const level = /第 \d+ 关/;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // The account manager is shared by all tests here, so it is initialised only while its ready
  // promise is still open.
  if (!account.loginStatusReady.isCompleted) account.initUserAccount();
  await account.loginStatusReady.promise;
});

test("a topic that could not be had comes once there is a network", async () => {
  // Cut before the page is built, so that its very first load fails.
  phone.network("none");
  const { screen } = await showApp(<ChallengeCardsPage />);
  await expect.poll(() => screen.textContent).toContain("暂无数据");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toMatch(level);
});

test("nothing is said to be missing while it is still being asked for", async () => {
  const release = phone.hold("GET /api/v1/game/process");
  const { screen } = await showApp(<ChallengeCardsPage />);
  // Polling would pass at once for a text that is absent from the start; the page first gets time
  // to show it.
  await wait(5500);
  expect(screen.textContent).not.toContain("暂无数据");
  release();
  await expect.poll(() => screen.textContent).toMatch(level);
});

test("without a network, too, topic and title go with their learner", async () => {
  await account.oneKeyLogin();
  const { screen } = await showApp(<ChallengeCardsPage />);
  await expect.poll(() => screen.textContent).toMatch(level);
  // Without a level above zero here, the zero at the end would prove nothing.
  await expect.poll(() => englishLevelState.userEnglishLevel).toBeGreaterThan(0);
  // Goes before the logout, so that no topic for the next learner can be loaded and bring a level
  // text back.
  phone.network("none");
  await account.logout();
  await expect.poll(() => screen.textContent).not.toMatch(level);
  expect(englishLevelState.userEnglishLevel).toBe(0);
});

test("on a low phone all buttons are in sight", async () => {
  const { screen } = await showApp(<ChallengeCardsPage />);
  screen.style.height = "560px";
  await expect.poll(() => screen.textContent).toMatch(level);
  // Lets the layout settle before the buttons are measured.
  await nextFrame();
  const [card, next, all] = ["立即挑战", "下一关", "点击查看全部关卡"].map((text) =>
    buttonOf(screen, text).getBoundingClientRect(),
  );
  expect(card!.bottom).toBeLessThan(next!.top);
  expect(next!.bottom).toBeLessThanOrEqual(all!.top);
  expect(all!.bottom).toBeLessThanOrEqual(screen.getBoundingClientRect().bottom);
});

test("a late answer about the first tab does not undo the one that she has chosen", async () => {
  const answer = new Completer<string>();
  phone.answer(deviceChannel.name, "launchTabAtMachine", () => answer.promise);
  const { screen } = await showApp(<ChallengeCardsPage />);
  const selected = () => screen.querySelector("[aria-selected=true]")?.textContent;
  screen.querySelector<HTMLElement>("[role=tab]")!.click();
  await expect.poll(selected).toBe("机器对练");
  // On its own, "no" would select the other tab, so a selection that stays shows that the tap
  // wins.
  answer.complete("no");
  // Gives the answer time to be applied before the check.
  await wait(100);
  expect(selected()).toBe("机器对练");
});
