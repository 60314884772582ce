/*
 * Tries the rules for offering an upgrade at chosen dates on the simulated phone. Only Date is
 * faked, so timers run as usual, and an install ten days back keeps the quiet time after
 * installation out of the way.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { countDecline, mayOffer } from "@/common/manager/upgrade_pacing";
import { Preferences } from "@/toolkit/preferences";
import { startPhone } from "../../../demo/phone/phone";

const hour = 3_600_000;
const day = 24 * hour;
const noon = new Date(2026, 5, 10, 12).getTime();

beforeEach(async () => {
  await startPhone({ frame: false });
  const preferences = await Preferences.instance();
  preferences.clear();
  vi.useFakeTimers({ toFake: ["Date"], now: noon });
  await preferences.setInt("install_time", noon - 10 * day);
});

afterEach(() => vi.useRealTimers());

const at = (time: number) => vi.setSystemTime(time);

test("a version is offered once a day", async () => {
  // This is 23:00, so that thirteen hours after noon, just two hours later, is another day.
  at(noon + 11 * hour);
  expect(await mayOffer("2.0")).toBe(true);
  expect(await mayOffer("2.0")).toBe(false);
  at(noon + 13 * hour);
  expect(await mayOffer("2.0")).toBe(true);
});

test("a declined version rests for three days, and for good after three times", async () => {
  for (let decline = 0; decline < 3; decline++) {
    at(noon + decline * 4 * day);
    expect(await mayOffer("3.0")).toBe(true);
    await countDecline("3.0");
    at(noon + decline * 4 * day + 3 * day);
    expect(await mayOffer("3.0")).toBe(false);
  }
  // 22 days after the last decline only the count still refuses 3.0, and that refusal leaves the
  // day's offer to 3.1.
  at(noon + 30 * day);
  expect(await mayOffer("3.0")).toBe(false);
  expect(await mayOffer("3.1")).toBe(true);
});
