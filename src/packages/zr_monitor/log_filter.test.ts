/*
 * Checks on a fake clock which error texts a LogFilter lets through.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { LogFilter } from "@/packages/zr_monitor/log_filter";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("each error of a burst passes once, and again after a quiet second", () => {
  const filter = new LogFilter();
  const passed: string[] = [];
  const meet = (text: string) => {
    if (!filter.isRepeat(text)) passed.push(text);
  };
  for (let index = 0; index < 50; index++) {
    meet("broken");
    // Calls come 450 ms apart, so the burst stays one burst through its 45 seconds: no gap reaches
    // 1000 ms.
    vi.advanceTimersByTime(450);
    meet("worn");
    vi.advanceTimersByTime(450);
  }
  expect(passed).toEqual(["broken", "worn"]);

  vi.advanceTimersByTime(1000);
  meet("broken");
  expect(passed).toEqual(["broken", "worn", "broken"]);
});
