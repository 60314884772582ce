/*
 * Plays one mock event from review to end on fake timers. With `Math.random` fixed, the cards, the
 * red packet and the statistics are known beforehand.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MockHeroEvent } from "@/word/util/hero_http_utils_mock";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** The mock takes 300 ms for the questions, 200 for all else. */
async function reply<T>(request: Promise<T>): Promise<T> {
  // The request is already under way here; 300 ms outlast either wait.
  await vi.advanceTimersByTimeAsync(300);
  return request;
}

test("an event without the service runs on the clock, with one card and one red packet", async () => {
  // At 0.5 there are two cards, a red packet of 10 + 50 = 60, and 500 votes for each of three
  // options, hence the 33%.
  vi.spyOn(Math, "random").mockReturnValue(0.5);
  const event = new MockHeroEvent();
  const start = Date.now() + 200;
  const questionsAt = async (time: number) => {
    // Stops 300 ms early, since the mock reads the clock only after its wait.
    await vi.advanceTimersByTimeAsync(start + time - 300 - Date.now());
    return reply(event.questions());
  };
  const review = await questionsAt(10_000);
  expect(review).toMatchObject({ curSequence: 0, watchBattle: false });
  expect(review.historyWrongQuestions).toMatchObject({ totalDisplayTime: 10_000 });
  expect(review.historyWrongQuestions?.questions[4]?.getPersonRate(2)).toBe("33%");

  const answer = async (sequence: number, choice: number) =>
    (await reply(event.answer({ eventId: 1, sequence, choice, questionsLeft: 12 }))).verdict;
  expect(await answer(1, 0)).toMatchObject({ isPass: true, isRevival: true, redPackets: [] });
  expect(await answer(2, 2)).toMatchObject({ isPass: true, isRevival: false, answer: 2 });
  // 31 seconds into play, question 3 has run for 5 of its 10 seconds.
  const third = await questionsAt(20_000 + 2 * 13_000 + 5000);
  expect(third).toMatchObject({ curSequence: 3, remainTime: 5000, watchBattle: false });
  expect(await answer(3, 1)).toMatchObject({ isPass: false, redPackets: [{ amount: 60 }] });
  expect(await answer(4, 1)).toMatchObject({ isPass: false, redPackets: [] });
  // Questions 3 and 4 were failed, so the player only watches.
  expect((await questionsAt(20_000 + 4 * 13_000)).watchBattle).toBe(true);
  expect((await questionsAt(20_000 + 12 * 13_000)).isStarted).toBe(false);
});
