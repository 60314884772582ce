/*
 * Drives the clock from a phone time and a lead of the service that the test sets itself, so the
 * error after a reply can be told exactly.
 */
import { expect, test } from "vitest";
import { HeroClock } from "@/word/manager/hero_clock";

const hour = 3_600_000;

test("the clock comes close to the service's, whatever the phone's says and replies take", () => {
  let phone = 1_600_000_000_000;
  let ahead = hour + 400;
  const clock = new HeroClock(() => phone);
  const error = () => phone + ahead - clock.now();
  const reply = (way: number, back: number, precision: 1 | 1000 = 1) => {
    const sentAt = phone;
    phone += way;
    const time = Math.floor((phone + ahead) / precision) * precision;
    phone += back;
    clock.learn(time, { sentAt, precision });
  };
  expect(clock.now()).toBe(phone);
  reply(50, 120, 1000);
  expect(error()).toBeLessThan(1200);
  reply(40, 60);
  expect(error()).toBe(60);
  reply(10, 2000);
  expect(error()).toBe(60);
  // The phone's clock is set, forwards and backwards.
  for (const change of [hour, -2 * hour]) {
    // The sum of phone and ahead stays the same, so only the phone jumps. Set forwards, the old
    // offset exceeds what the reply allows and is replaced; set backwards, the new lower bound is
    // simply larger.
    phone += change;
    ahead -= change;
    reply(40, 50);
    expect(error()).toBe(50);
  }
});
