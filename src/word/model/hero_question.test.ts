/*
 * Checks how replies of the live quiz are read: who may answer, what a returning player sees, how
 * shares are rounded, and what happens to damaged or missing fields. The models are built from
 * JSON through their own readers, and the red packet's titles are tested against a faked clock.
 */
import { afterEach, expect, test, vi } from "vitest";
import { serviceClock } from "@/common/util/service_clock";
import type { JsonMap } from "@/toolkit/json";
import { EventWarmUp, HeroEvents } from "@/word/model/hero_event";
import { HeroQuestion, HeroQuestions } from "@/word/model/hero_question";
import { HeroRedPacket } from "@/word/model/hero_red_packet";
import { heroQuestionsJson } from "@/word/testing_hero_game";

// Runs after a failed test too, so a faked clock can't leak into the next one.
afterEach(() => void vi.useRealTimers());

// The first question can be answered while time remains; later ones only by players who passed all
// before. Having merely answered earlier tells a watcher from a latecomer.
test.each<[fields: JsonMap, role: string]>([
  [{ cur_sequence: 0 }, "answer_question"],
  [{ cur_sequence: 1, remain_time: 1 }, "answer_question"],
  [{ cur_sequence: 1, remain_time: 0 }, "come_late"],
  [{ cur_sequence: 3 }, "come_late"],
  [{ cur_sequence: 3, answer_info: { is_pre_answered: true } }, "only_watch"],
  [{ cur_sequence: 3, answer_info: { is_pre_passed: true } }, "answer_question"],
])("who may still answer: %j", (fields, role) => {
  expect(HeroQuestions.fromJson(heroQuestionsJson(fields)).type).toBe(role);
});

test("who comes back finds the answer that she gave", () => {
  const info = { is_cur_answered: true, user_answer: 1, answer: 2, is_pass: false };
  const json = heroQuestionsJson({ cur_sequence: 2, remain_time: 3500, answer_info: info });
  // Sequence 2 is at index 1, and its duration becomes the 3500 that remain.
  expect(HeroQuestions.fromJson(json).first).toMatchObject({
    sequence: 2,
    duration: 3500,
    userSelect: 1,
    answer: 2,
    answerRight: false,
  });
});

// The first rate is 100 less the others: 33 and 33 leave 34. For 0, 1, 7 the others round up to 13
// and 88, and the -1 left over is held at 0. A fourth option doesn't exist and gives an empty
// text.
test.each([
  { counts: [1, 1, 1], rates: ["34%", "33%", "33%", ""], last: "1" },
  { counts: [0, 0, 0], rates: ["100%", "0%", "0%", ""], last: "0" },
  { counts: [0, 1, 7], rates: ["0%", "13%", "88%", ""], last: "7" },
  { counts: [9999, 0, 25_000], rates: ["29%", "0%", "71%", ""], last: "2.5万" },
])("the players who chose each option: $counts", ({ counts, rates, last }) => {
  const question = HeroQuestion.fromJson({ id: 5, options: ["a", "b", "c"] });
  expect([question.getPersonNum(0), question.getPersonRate(0)]).toEqual(["", ""]);
  const history = { questions: [{ id: 5, options: ["a", "b", "c"] }] };
  const past = { ...history, question_statis: { 5: { options: counts } } };
  const warmUp = EventWarmUp.fromJson({ history_events: { events: [past] } });
  const [replayed] = warmUp.historyEvent!.questions;
  expect([0, 1, 2, 3].map((option) => replayed?.getPersonRate(option))).toEqual(rates);
  expect(replayed?.getPersonNum(2)).toBe(last);
});

test("a damaged question of the past keeps nobody from playing", () => {
  // The first two have no list of options and are dropped. Question 2 stays, though its statistics
  // lack options and are ignored.
  const questions = [{ id: 1, text: "broken" }, null, { id: 2, options: ["a", "b"] }];
  const past = { total_display_time: 9000, questions, question_statis: { 2: { answer: 1 } } };
  const reply = HeroQuestions.fromJson(heroQuestionsJson({ history_wrong_questions: past }));
  expect(reply.historyWrongQuestions?.questions.map(({ id }) => id)).toEqual([2]);
});

test("a damaged event is left out of the schedule, and its length may be unknown", () => {
  // Whole seconds count, even as text: 9 + 600 gives 609,000 ms. The others count as 0, so the
  // event ends as it starts.
  const durations = [600, "600", 600.5, "soon", undefined];
  const events = durations.map((duration, id) => ({ id, start_time: 9, extra: { duration } }));
  const schedule = HeroEvents.fromJson({ timestamp: 8, events: [{ id: 1 }, null, ...events] });
  expect(schedule.timestamp).toBe(8000);
  expect(schedule.events.map(({ endTime }) => endTime)).toEqual([
    609_000, 609_000, 9000, 9000, 9000,
  ]);
});

// Months count from 0, so 2 is March: from the 31st, April 1 is tomorrow, but from the 30th it
// needs its date.
test.each([
  [30, undefined, "明晚21:00"],
  [30, new Date(2020, 2, 30, 9, 5), "今天09:05"],
  [31, new Date(2020, 3, 1, 21), "明天21:00"],
  [30, new Date(2020, 3, 1, 7, 30), "04.01 07:30"],
])("on the %ith a red packet invites to the next event: %s", (day, start, title) => {
  const now = new Date(2020, 2, day, 8);
  vi.useFakeTimers({ now });
  // The service's clock gets the same faked time, so "today" doesn't depend on when the test runs.
  serviceClock.learn(now.getTime(), { sentAt: performance.now(), precision: 1 });
  const event = { questionsLeft: 3, nextEventStartTime: start?.getTime() };
  const { closedLines, openedLines } = new HeroRedPacket({}, event);
  expect(closedLines.title).toBe("还差3题就通关了");
  expect(openedLines.title).toBe(title);
});
