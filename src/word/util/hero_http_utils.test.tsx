import { beforeEach, expect, test } from "vitest";
import { heroClock } from "@/word/manager/hero_clock";
import { HeroRefusal } from "@/word/model/hero_service";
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
  phone.startQuizIn(-21_000);
  const [event] = (await getHeroEvents()).events;
  const { id: eventId } = event!;
  const { questions, curSequence } = await heroService.questions(eventId);
  expect(curSequence).toBe(1);
  expect(Math.abs(heroClock.now() - Date.now() - phone.serviceAhead)).toBeLessThan(1000);
  const question = { eventId, sequence: 1 };
  const verdict = await heroService.answer({ ...question, choice: 100, questionsLeft: 8 });
  expect(verdict).toMatchObject({ isPass: true, isRevival: true, redPackets: [] });
  expect(await heroService.cardInfo()).toMatchObject({ cardCount: 1 });
  expect(await heroService.online(eventId)).toBeGreaterThan(200);
  await expect(heroService.statistics(question)).rejects.toThrow(HeroRefusal);
  phone.serviceAhead += 10_000;
  const { options } = await heroService.statistics(question);
  expect(options).toHaveLength(questions[0]!.options.length);
});

test("the lobby always finds something to play: a film and an event by turns", async () => {
  const warmUps = [await getEventWarmUp(), await getEventWarmUp()];
  expect(warmUps.map(({ canReplayVideo }) => canReplayVideo).sort()).toEqual([false, true]);
  const past = warmUps.find(({ canReplayEvent }) => canReplayEvent)?.historyEvent;
  expect(past?.questions).toHaveLength(8);
  expect(past?.questions[7]?.getPersonNum(past.questions[7].answer!)).toMatch(/^\d{2,3}$/);
  expect(await getHeroPushText()).toEqual([expect.any(String), expect.any(String)]);
});

test("a refusal can be told from a request that got lost", async () => {
  const answer = { eventId: 42, sequence: 3, choice: 1, questionsLeft: 2 };
  const route = `POST ${path}/question/3/answer`;
  phone.respond(route, { body: { code: 1010, msg: "已经结束", data: null } });
  await expect(heroService.answer(answer)).rejects.toThrow(new HeroRefusal("已经结束"));
  expect(phone.requests.at(-1)?.body).toMatchObject({ choice: "1" });
  phone.network("none");
  const lost = await heroService.answer(answer).catch((error: unknown) => error);
  expect(lost).toEqual(new Error("网络请求错误"));
  expect(lost).not.toBeInstanceOf(HeroRefusal);
});

test("the prize is asked for until it is known, three times at most", async () => {
  const notReady = { body: { code: 5088, msg: "", data: null } };
  let count = 0;
  phone.respond(`GET ${path}/reward`, () =>
    ++count < 2 ? notReady : { body: { code: 0, msg: "success", data: { reward: 3000 } } },
  );
  expect(await heroService.reward(42)).toBe(3000);
  count = -10;
  await expect(heroService.reward(42)).rejects.toThrow("网络异常，请重试");
  expect(count).toBe(-7);
});

test("nothing is asked of the service while there is a mock", async () => {
  heroMock.service = new MockHeroEvent();
  expect((await heroService.questions(1)).questions).toHaveLength(12);
  heroMock.service = undefined;
  expect(phone.requests).toEqual([]);
});

test.each([
  [99, "0"],
  [999_999, "9999"],
  [1_000_000, "1"],
  [1_999_900, "2.0"],
])("a prize pool of %i fen reads %s", (fen, text) => {
  expect(convertRewardToString(fen)).toBe(text);
});
