/*
 * Runs `Timer`, `wait` and `insist` on vitest's fake clock, which moves only when a test advances
 * it. So the expected times can be exact, and months pass at once. The real clock comes back after
 * each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { insist, Timer, wait } from "@/toolkit/timer";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("a timer that rests keeps what is left", () => {
  const rang: number[] = [];
  const once = Timer.once(300, () => rang.push(performance.now()));
  const start = performance.now();
  vi.advanceTimersByTime(200);
  once.rest();
  vi.advanceTimersByTime(1000);
  once.goOn();
  vi.advanceTimersByTime(100);
  // 200 ms ran before the rest, which left 100; the 1000 at rest only put the ring off: 200 + 1000
  // + 100.
  expect(rang).toEqual([start + 1300]);
  expect(once.isActive).toBe(false);
});

test("a periodic timer keeps its beat, also after a rest, until it is cancelled", () => {
  const rang: number[] = [];
  const start = performance.now();
  const timer = Timer.periodic(100, (each) => {
    rang.push(performance.now() - start);
    if (rang.length === 4) each.cancel();
  });
  vi.advanceTimersByTime(230);
  timer.rest();
  vi.advanceTimersByTime(50);
  timer.goOn();
  vi.advanceTimersByTime(1000);
  // The rest at 230 leaves 70 of the beat. It goes on at 280, so the next ring is at 350 and the
  // beat counts on from there.
  expect(rang).toEqual([100, 200, 350, 450]);
});

test("a timer may wait for months", () => {
  const ring = vi.fn<() => void>();
  // This takes three chained waits: two of 2 ** 31 - 1 and one of 2 ms.
  const months = 2 ** 32;
  Timer.once(months, ring);
  vi.advanceTimersByTime(months - 1);
  expect(ring).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(ring).toHaveBeenCalledOnce();
});

test("what is slow is begun once more, and fails only when nothing is on its way", async () => {
  const after = async (time: number, result: string | Error) => {
    await wait(time);
    if (result instanceof Error) throw result;
    return result;
  };
  const race = async (...tries: [time: number, result: string | Error][]) => {
    let begun = 0;
    const start = performance.now();
    const outcome = insist([100], () => after(...tries[begun++]!)).catch(String);
    await vi.runAllTimersAsync();
    return [await outcome, begun, performance.now() - start];
  };
  const failure = new Error("lost");
  expect(await race([50, "first"])).toEqual(["first", 1, 50]);
  expect(await race([50, failure])).toEqual(["Error: lost", 1, 50]);
  expect(await race([500, "first"], [10, failure])).toEqual(["first", 2, 500]);
  // The second try begins at 100, so the failure at 150 does not count; the success comes at 100 +
  // 300.
  expect(await race([150, failure], [300, "second"])).toEqual(["second", 2, 400]);
  expect(await race([150, failure], [300, failure])).toEqual(["Error: lost", 2, 400]);
});
