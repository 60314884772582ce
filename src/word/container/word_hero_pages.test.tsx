import { beforeEach, expect, test, vi } from "vitest";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { setLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { serviceClock } from "@/common/util/service_clock";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { PageRoute } from "@/toolkit/route";
import { SoundPlayer } from "@/toolkit/sound";
import { wait } from "@/toolkit/timer";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { HeroEvent } from "@/word/model/hero_event";
import {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";
import type { HeroService } from "@/word/model/hero_service";
import { heroQuestionsJson } from "@/word/testing_hero_game";
import { heroMock } from "@/word/util/hero_http_utils";
import { openWordHeroPage } from "@/word/util/open_word_hero_page";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const manager = WordHeroManager.instance;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  heroMock.service = undefined;
  setLearner("anna");
});

const visits = () =>
  phone.calls.filter((call) => JSON.stringify(call).includes("enter_dizirerir")).length;

test("who leaves the lobby before it is ready has made no visit", async () => {
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const release = phone.hold("GET /qz_word/v1/card_info");
  const { screen, navigator } = await showHome();
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("英雄榜");
  navigator.pop();
  await expect.poll(() => screen.textContent).not.toContain("英雄榜");
  release();
  await manager.refreshData();
  expect(visits()).toBe(0);
  manager.reportEnterEvent("warm_up");
  expect(visits()).toBe(1);
  manager.reportLeaveEvent("warm_up");
});

test("the game opens when its event starts, also while a sheet is up in the lobby", async () => {
  phone.startQuizIn(8000);
  await manager.fetchWordHeroEvents();
  const { screen } = await showHome();
  // The test before may have opened the same page only just now.
  await wait(600);
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("秒");
  buttonOf(screen, "分享给好友").click();
  await expect.poll(() => screen.textContent).toContain("点击复制");
  await expect.poll(() => screen.textContent).toContain("往期错题回顾");
  await expect.poll(() => screen.textContent).not.toContain("点击复制");
});

/** The last question of an event, which the player has passed so far. */
const service: HeroService = {
  questions: async () =>
    HeroQuestions.fromJson({
      ...heroQuestionsJson({ count: 1, remain_time: 10_000 }),
      answer_info: { is_pre_passed: true },
    }),
  answer: async () => ({
    verdict: HeroAnswerResponse.fromJson(
      { answer: 0, is_pass: true },
      { questionsLeft: 1, nextEventStartTime: undefined },
    ),
    isFinal: true,
  }),
  statistics: async () =>
    HeroAnswerStatistics.fromJson({ options: [3, 1, 0], user_count: { hero_cnt: 3 } }),
  online: async () => 4,
  reward: async () => 1250,
  cardInfo: async () => ResurrectionCardInfo.fromJson({ card_count: 1 }),
};

/** The test before may have closed its own only just now. */
const openGame = (id: number) =>
  void openPage(pages.WordHeroPage({ event: new HeroEvent(id, Date.now()) }), { mayRepeat: true });

const passTime = (time: number) =>
  serviceClock.learn(serviceClock.now() + time, { sentAt: performance.now(), precision: 1 });

test("a hero sees her prize, and then, in silence, the page below the game", async () => {
  heroMock.service = service;
  const { screen, navigator } = await showHome([routeObserver]);
  openGame(7);
  await expect.poll(() => screen.textContent).toContain("apple 是什么意思？");
  buttonOf(screen, "apple 的意思").click();
  passTime(10_000);
  await expect.poll(() => screen.textContent).toContain("本场英雄即将揭晓");
  passTime(7000);
  await expect.poll(() => screen.textContent).toContain("3人通关赢得¥12.50奖金");
  expect(manager.resultDialogShowing).toBe(true);
  const play = vi.spyOn(SoundPlayer.prototype, "play");
  buttonOf(screen, "关闭").click();
  await expect.poll(() => navigator.routes.length).toBe(1);
  expect(manager.resultDialogShowing).toBe(false);
  expect(play).not.toHaveBeenCalled();
  play.mockRestore();
});

test("on a low screen all options can be seen at once", async () => {
  heroMock.service = service;
  const { screen } = await showHome();
  screen.style.height = "560px";
  openGame(10);
  await expect.poll(() => screen.textContent).toContain("apple 是什么意思？");
  const option = buttonOf(screen, "没有意思").getBoundingClientRect();
  const list = screen.querySelector(".scroll-view")?.getBoundingClientRect();
  expect(option.bottom).toBeLessThan(list?.bottom ?? 0);
  expect(list?.bottom).toBeLessThan(screen.getBoundingClientRect().bottom);
});

test("a game that cannot be loaded says so and closes, but never the page over it", async () => {
  const held = new Completer();
  const questions = () => held.promise.then(() => "网络请求错误");
  heroMock.service = { ...service, questions };
  const { screen, navigator } = await showHome([routeObserver]);
  openGame(8);
  await expect.poll(() => navigator.routes.length).toBe(2);
  const above = new PageRoute({ builder: () => "a call" });
  void navigator.push(above);
  held.complete();
  await wait(100);
  expect(navigator.top).toBe(above);
  expect(screen.textContent).not.toContain("获取活动信息失败");
  navigator.pop();
  await expect.poll(() => screen.textContent).toContain("获取活动信息失败，请稍后重试");
  await expect.poll(() => navigator.routes.length).toBe(1);
});

test("a result waits for the page over the game, and a page that comes over it stays", async () => {
  heroMock.service = service;
  const { screen, navigator } = await showHome([routeObserver]);
  openGame(9);
  await expect.poll(() => screen.textContent).toContain("apple 是什么意思？");
  const open = (text: string) => void navigator.push(new PageRoute({ builder: () => text }));
  open("a chat");
  passTime(10_000);
  await wait(1100);
  passTime(7000);
  await wait(1100);
  expect(screen.textContent).not.toContain("闯关成功");
  navigator.pop();
  await expect.poll(() => screen.textContent).toContain("闯关成功");
  // As a notification does that opens a page.
  closeDialogForPage();
  open("a call");
  await wait(100);
  expect(navigator.routes.length).toBe(3);
  navigator.pop();
  await expect.poll(() => navigator.routes.length).toBe(1);
});

test("who comes back from the game sees at once that it runs", async () => {
  phone.startQuizIn(-21_000);
  await manager.fetchWordHeroEvents();
  const { screen, navigator } = await showHome([routeObserver, pageRouteObserver]);
  await wait(600);
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("第1题");
  phone.respond("GET /qz_word/v1/event", () => new Promise(() => {}));
  navigator.pop();
  await expect.poll(() => screen.textContent).toContain("答题进行中");
});

test("an event that has started unnoticed opens its game when the lobby hears of it", async () => {
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const { screen } = await showHome();
  await wait(600);
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("秒");
  phone.serviceAhead += 62_000;
  phone.network("none");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("往期错题回顾");
});

test("who comes back to the app finds the game that has started, however slow the service is", async () => {
  await platform.start(async () => false);
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const { screen } = await showHome();
  await wait(600);
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => phone.requests.at(-1)?.path).toMatch(/question$/);
  await wait(300);
  phone.lifecycle("paused");
  phone.serviceAhead += 62_000;
  passTime(62_000);
  phone.respond("GET /qz_word/v1/event", () => new Promise(() => {}));
  phone.lifecycle("resumed");
  await expect.poll(() => screen.textContent).toContain("往期错题回顾");
});

test("the wallet finds the quiz, although the service failed at the app's start", async () => {
  manager.heroEvents = [];
  const recover = phone.respond("GET /qz_word/v1/event", { status: 502 });
  await manager.fetchWordHeroEvents();
  recover();
  const { screen } = await showHome();
  void openPage(pages.BalancePage({ viewType: BalanceViewType.scholarship, enterFrom: "test" }));
  await expect.poll(() => screen.textContent).toContain("vuva闯关红包");
});

test("a wallet that a notification has opened over the lobby leads back to it", async () => {
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const { screen, navigator } = await showHome();
  await wait(600);
  const viewType = BalanceViewType.scholarship;
  const openWallet = () =>
    void openPage(pages.BalancePage({ viewType, enterFrom: "notification" }));
  openWallet();
  await expect.poll(() => screen.textContent).toContain("去参加");
  buttonOf(screen, "去参加").click();
  await expect.poll(() => screen.textContent).toContain("英雄榜");
  const lobby = navigator.top;
  openWallet();
  await expect.poll(() => navigator.routes.length).toBe(4);
  const lastButton = () => [...screen.querySelectorAll<HTMLElement>("[role=button]")].at(-1);
  await expect.poll(() => lastButton()?.textContent).toContain("去参加");
  lastButton()?.click();
  await expect.poll(() => navigator.top).toBe(lobby);
});

test("the sheet of the revival cards shows the learner's code as soon as it comes", async () => {
  setLearner("bella");
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const release = phone.hold("GET /qz_word/v1/card_info");
  const { screen } = await showHome();
  await wait(600);
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("英雄榜");
  buttonOf(screen, "分享给好友").click();
  await expect.poll(() => screen.textContent).toContain("点击复制");
  expect(screen.textContent).not.toMatch(/[\dA-F]{11}/);
  release();
  await expect.poll(() => screen.textContent).toMatch(/[\dA-F]{11}点击复制/);
});
