/*
 * Drives a ServiceClock with ticks moved by hand and simulated replies, and measures how far it
 * lags behind the service's time.
 */
import { expect, test } from "vitest";
import { ServiceClock } from "@/common/util/service_clock";

const hour = 3_600_000;

test("the clock comes close to the service's, whatever the phone's says and replies take", () => {
  let ticks = 5000;
  let ahead = Date.now() + hour + 400;
  const clock = new ServiceClock(() => ticks);
  const error = () => ticks + ahead - clock.now();
  const reply = (way: number, back: number, precision: 1 | 1000 = 1) => {
    const sentAt = ticks;
    ticks += way;
    // The service reads its time between the two ways, cut down to whole seconds when `precision`
    // is 1000.
    const time = Math.floor((ticks + ahead) / precision) * precision;
    ticks += back;
    clock.learn(time, { sentAt, precision });
  };
  expect(Math.abs(clock.now() - Date.now())).toBeLessThan(100);
  reply(50, 120, 1000);
  expect(error()).toBeLessThan(1200);
  reply(40, 60);
  expect(error()).toBe(60);
  reply(10, 2000);
  // By itself the slow reply would put the clock 2000 behind; the larger offset is kept, so the
  // error stays 60.
  expect(error()).toBe(60);
  expect(clock.toTicks(clock.now())).toBe(ticks);
  // The phone sleeps; the service's clock is set back.
  for (const change of [hour, -2 * hour]) {
    ahead += change;
    // After the step back by two hours the old offset is more than the reply allows, so the new
    // one replaces it.
    reply(40, 50);
    expect(error()).toBe(50);
    expect(clock.ageOf(clock.now() - hour) / hour).toBeCloseTo(1);
  }
});
