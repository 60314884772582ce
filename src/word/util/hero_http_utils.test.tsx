/*
 * Runs the live quiz's requests against a demo phone that replies in the service's place. The
 * tests follow an event from its schedule through question, answer and statistics, then look at
 * the lobby, at which failed answers count as final, at how often the prize is asked for and at
 * the wording of the prize pool. Some replies are overridden by `phone.respond`, and
 * `phone.requests` shows what was really sent.
 */
import { beforeEach, expect, test } from "vitest";
import { serviceClock } from "@/common/util/service_clock";
import type { EventWarmUp, HeroEvents } from "@/word/model/hero_event";
import type { HeroQuestions } from "@/word/model/hero_question";
import {
  convertRewardToString,
  getEventWarmUp,
  getHeroEvents,
  getHeroPushText,
  heroMock,
  heroService,
} from "@/word/util/hero_http_utils";
import { MockHeroEvent } from "@/word/util/hero_http_utils_mock";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/qz_word/v1/event/42";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
});

test("an event of the schedule can be played as soon as it starts, by its own clock", async () => {
  // The event began 21 seconds ago, late enough for question 1 to be running.
  phone.startQuizIn(-21_000);
  const { events } = (await getHeroEvents()) as HeroEvents;
  const { id: eventId } = events[0]!;
  const { questions, curSequence } = (await heroService.questions(eventId)) as HeroQuestions;
  expect(curSequence).toBe(1);
  // Fetching the events and questions must have taught the clock how far the service is ahead, to
  // within a second.
  expect(Math.abs(serviceClock.now() - Date.now() - phone.serviceAhead)).toBeLessThan(1000);
  const question = { eventId, sequence: 1 };
  // No option has the number 100, so the answer is wrong and passes only by a revival card.
  const { verdict } = await heroService.answer({ ...question, choice: 100, questionsLeft: 8 });
  expect(verdict).toMatchObject({ isPass: true, isRevival: true, redPackets: [] });
  expect(await heroService.cardInfo()).toMatchObject({ cardCount: 1 });
  expect(await heroService.online(eventId)).toBeGreaterThan(200);
  expect(await heroService.statistics(question)).toBe("答案还没有揭晓");
  // Ten seconds more on the service's side end the time to answer, so the same request now brings
  // counts.
  phone.serviceAhead += 10_000;
  const statistics = await heroService.statistics(question);
  expect(statistics).toMatchObject({
    options: questions[0]!.options.map(() => expect.any(Number)),
  });
});

test("the lobby always finds something to play: a film and an event by turns", async () => {
  const warmUps = [await getEventWarmUp(), await getEventWarmUp()] as EventWarmUp[];
  // Which of the two comes first is left open, hence the sorting: `false` goes before `true`.
  expect(warmUps.map(({ canReplayVideo }) => canReplayVideo).sort()).toEqual([false, true]);
  const past = warmUps.find(({ canReplayEvent }) => canReplayEvent)?.historyEvent;
  expect(past?.questions).toHaveLength(8);
  expect(past?.questions[7]?.getPersonNum(past.questions[7].answer!)).toMatch(/^\d{2,3}$/);
  expect(await getHeroPushText()).toEqual({
    title: expect.any(String),
    content: expect.any(String),
  });
});

// Only the refusal is final. The other two also yield a text, but the same answer may still be
// sent again.
test.each([
  ["a refusal", { code: 1010, msg: "已经结束" }, true, "已经结束"],
  ["a busy service", { code: 5000, msg: "x" }, false, "网络异常，请重试"],
  ["a verdict that says nothing", { code: 0, data: { answer: 1 } }, false, "返回数据异常"],
])("after %s an answer is sent again or not", async (_, body, isFinal, verdict) => {
  const answer = { eventId: 42, sequence: 3, choice: 1, questionsLeft: 2 };
  phone.respond(`POST ${path}/question/3/answer`, { body });
  expect(await heroService.answer(answer)).toEqual({ verdict, isFinal });
  expect(phone.requests.at(-1)?.body).toMatchObject({ choice: "1" });
});

test("the prize is asked for until it is known, three times at most", async () => {
  const notReady = { body: { code: 5088, msg: "", data: null } };
  // The first request makes it 1, which is not ready, and the second makes it 2, which brings the
  // prize.
  let count = 0;
  phone.respond(`GET ${path}/reward`, () =>
    ++count < 2 ? notReady : { body: { code: 0, msg: "success", data: { reward: 3000 } } },
  );
  expect(await heroService.reward(42)).toBe(3000);
  // From -10 three requests lead to -7, never reaching 2, so every try fails and a fourth would
  // show in the count.
  count = -10;
  expect(await heroService.reward(42)).toBe("网络异常，请重试");
  expect(count).toBe(-7);
});

test("nothing is asked of the service while there is a mock", async () => {
  heroMock.service = new MockHeroEvent();
  expect(await heroService.questions(1)).toHaveProperty("questions.length", 12);
  // The mock is shared by the whole module, so it has to go before anything else asks the live
  // service.
  heroMock.service = undefined;
  expect(phone.requests).toEqual([]);
});

// Fen are cut to whole yuan first: 99 fen are 0 yuan. 1999900 fen are 19999 yuan, or 1.9999万,
// which rounds to "2.0" and keeps its decimal because it is no exact multiple.
test.each([
  [99, "0"],
  [999_999, "9999"],
  [1_000_000, "1"],
  [1_999_900, "2.0"],
])("a prize pool of %i fen reads %s", (fen, text) => {
  expect(convertRewardToString(fen)).toBe(text);
});
