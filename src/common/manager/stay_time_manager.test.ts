/*
 * Runs the stay-time sums on a faked clock. The tests share one manager and one page name, which
 * works because entering a page replaces its earlier record.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { StayTimeManager } from "@/common/manager/stay_time_manager";

const manager = StayTimeManager.instance;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("time in the background does not count", () => {
  manager.enterPage("course");
  vi.advanceTimersByTime(3000);
  manager.onPause();
  vi.advanceTimersByTime(7000);
  manager.onResume();
  vi.advanceTimersByTime(2000);
  expect(manager.isHasLeavePage("course")).toBe(false);
  manager.leavePage("course");
  // 3000 ms before the pause and 2000 ms after the resume; resuming moves the entry time, so the
  // 7000 ms between drop out.
  expect(manager.getPageStayTime("course")).toBe(5000);
  expect(manager.isHasLeavePage("course")).toBe(true);
});

test("a page that is left because the app pauses counts its time once", () => {
  manager.enterPage("course");
  vi.advanceTimersByTime(3000);
  manager.onPause();
  manager.leavePage("course");
  // The pause has moved the entry time to now, so leaving adds 0.
  expect(manager.getPageStayTime("course")).toBe(3000);
});

test("a page that is entered again starts from zero", () => {
  manager.enterPage("course");
  vi.advanceTimersByTime(3000);
  manager.leavePage("course");
  manager.enterPage("course");
  expect(manager.getPageStayTime("course")).toBe(0);
  expect(manager.isHasLeavePage("course")).toBe(false);
  expect(manager.getPageStayTime("elsewhere")).toBeUndefined();
});
