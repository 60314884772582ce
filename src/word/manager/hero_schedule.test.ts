/*
 * Checks the schedule's answers at the edges of an event, and the texts that announce the next
 * one, on faked time. Each test builds its schedule with scheduleAt, which sets the fake timers
 * and the service clock to the same moment. Advancing the timers then moves the schedule along.
 */
import { afterEach, expect, test, vi } from "vitest";
import { serviceClock } from "@/common/util/service_clock";
import { HeroSchedule } from "@/word/manager/hero_schedule";
import { HeroEvent } from "@/word/model/hero_event";

afterEach(() => void vi.useRealTimers());

function scheduleAt(now: Date, ...events: [start: Date, fields?: Partial<HeroEvent>][]) {
  vi.useFakeTimers({ now });
  serviceClock.learn(now.getTime(), { sentAt: performance.now(), precision: 1 });
  const schedule = new HeroSchedule();
  schedule.heroEvents = events.map(([start, fields], index) =>
    Object.assign(new HeroEvent(index + 1, start.getTime()), { duration: 60_000, ...fields }),
  );
  return schedule;
}

test("an event runs between its start and its end, and the next one comes after it", () => {
  const [first, second] = [new Date(2020, 2, 3, 21), new Date(2020, 2, 3, 21, 6)];
  const schedule = scheduleAt(first, [first], [second]);
  const state = () => [
    schedule.getCurrentEventId(),
    schedule.getRefreshOnGoingDelay(),
    schedule.getCurrentCountDownSeconds(),
    schedule.hasEvents,
  ];
  // Nothing runs at the very start, since a start must lie before now. One millisecond later
  // 359,999 ms remain until the second event, floored to 359.
  expect(state()).toEqual([-1, 0, 360, true]);
  vi.advanceTimersByTime(1);
  expect(state()).toEqual([1, 59_999, 359, true]);
  vi.advanceTimersByTime(360_000 + 59_999);
  // Now is 420,000 ms after the first start, exactly the end of the second event: it no longer
  // runs, but 0 ms left still counts as having events.
  expect(state()).toEqual([-1, 0, 0, true]);
  vi.advanceTimersByTime(1);
  expect(schedule.hasEvents).toBe(false);
  expect(new HeroSchedule().hasEvents).toBe(false);
});

test.each([
  [new Date(2020, 2, 3, 21, 30), 888_800, ["下一场", "21:30"], "8888"],
  [new Date(2020, 2, 4, 0, 30), 999_999, ["明天", "0:30"], "10000"],
  [new Date(2020, 2, 5, 8, 5), 1_000_000, ["后天", "8:05"], "1万"],
  [new Date(2020, 2, 9, 20), 1_260_000, ["3月9日", "20:00"], "1.3万"],
  [new Date(2020, 3, 3, 20), 20_000_000, ["4月3日", "20:00"], "20万"],
])("the next event is announced: %s with %i fen", (start, reward, title, pool) => {
  const schedule = scheduleAt(new Date(2020, 2, 3, 21), [start, { reward }]);
  expect(schedule.getNextTitle()).toEqual(title);
  // These texts are set by getNextTitle, so it has to run first. 999,999 / 100 rounds to 10000
  // without a unit; 1,260,000 / 1,000,000 rounds to 1.3 with one.
  expect(schedule.prizePoolText + schedule.prizePoolUnit).toBe(pool);
});
