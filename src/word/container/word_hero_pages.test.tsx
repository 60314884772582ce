import { beforeEach, expect, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";
import { heroClock } from "@/word/manager/hero_clock";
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
});

const visits = () =>
  phone.calls.filter((call) => JSON.stringify(call).includes("enter_dizirerir")).length;

test("who leaves the lobby before it is ready has made no visit", async () => {
  phone.startQuizIn(60_000);
  await manager.fetchWordHeroEvents();
  const held = new Completer();
  phone.respond("GET /qz_word/v1/card_info", async (_, real) => {
    await held.promise;
    return real();
  });
  const { screen, navigator } = await showHome();
  openWordHeroPage({ enterFrom: "test" });
  await expect.poll(() => screen.textContent).toContain("英雄榜");
  navigator.pop();
  await expect.poll(() => screen.textContent).not.toContain("英雄榜");
  held.complete();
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
  answer: async () =>
    HeroAnswerResponse.fromJson(
      { answer: 0, is_pass: true },
      { questionsLeft: 1, nextEventStartTime: undefined },
    ),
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
  heroClock.learn(heroClock.now() + time, { sentAt: Date.now(), precision: 1 });

test("a hero sees her prize, and then the page below the game", async () => {
  heroMock.service = service;
  const { screen, navigator } = await showHome();
  openGame(7);
  await expect.poll(() => screen.textContent).toContain("apple 是什么意思？");
  buttonOf(screen, "apple 的意思").click();
  passTime(10_000);
  await expect.poll(() => screen.textContent).toContain("本场英雄即将揭晓");
  passTime(7000);
  await expect.poll(() => screen.textContent).toContain("3人通关赢得¥12.50奖金");
  expect(manager.resultDialogShowing).toBe(true);
  buttonOf(screen, "关闭").click();
  await expect.poll(() => navigator.routes.length).toBe(1);
  expect(manager.resultDialogShowing).toBe(false);
});

test("a game that cannot be loaded says so and closes", async () => {
  heroMock.service = { ...service, questions: () => Promise.reject(new Error("网络请求错误")) };
  const { screen, navigator } = await showHome();
  openGame(8);
  await expect.poll(() => screen.textContent).toContain("获取活动信息失败，请稍后重试");
  await expect.poll(() => navigator.routes.length).toBe(1);
});
