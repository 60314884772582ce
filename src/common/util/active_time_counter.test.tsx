/*
 * Plays one run of the app from test to test: the counter keeps its total and its last check in
 * module variables, so the tests depend on their order and each expected total builds on the one
 * before. Two clocks are steered: the date, which a learner can change, and performance.now, by
 * which the counter measures.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import * as counter from "@/common/util/active_time_counter";
import { buttonOf, showHome } from "@/main/testing_home";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/qz_user/v1/valid_location";
const second = 1000;
const minute = 60 * second;

let phone: Phone;
let preferences: Preferences;
let running = 0;
const clock = vi.spyOn(performance, "now").mockImplementation(() => running);

// The tests are one run of the app, which starts in the morning of the ninth.
beforeAll(async () => {
  // Only Date is faked; real timers go on, so polling and the delay before the notice still work.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2024, 4, 9, 10) });
  preferences = await Preferences.instance();
});
afterAll(() => {
  vi.useRealTimers();
  preferences.clear();
});
beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

/**
 * Moves the date alone, as a learner does who changes the phone's clock, while pass moves both
 * clocks.
 */
const setClock = (change: number) => vi.setSystemTime(Date.now() + change);
function pass(time: number): void {
  running += time;
  setClock(time);
}
const checks = () => phone.requests.filter((request) => request.path === path).length;
const stored = () => [preferences.getInt("today_date"), preferences.getInt("today_Active_time")];

test("time is counted on from what an earlier run stored on the same day", async () => {
  await preferences.setInt("today_Active_time", 100);
  await preferences.setInt("today_date", 8);
  // The stored day is the eighth and today is the ninth, so the stored 100 seconds do not count.
  expect(await counter.getTodayActiveTime()).toBe(0);
  await preferences.setInt("today_date", 9);
  expect(await counter.getTodayActiveTime()).toBe(100);

  await counter.onAppActive();
  pass(5.5 * minute);
  await counter.onAppInactive();
  // 5.5 minutes are 330 seconds, added to the stored 100.
  expect(stored()).toEqual([9, 430]);
});

test("time in the background never counts, whoever asks meanwhile", async () => {
  // The app is inactive already, so this second call must change nothing.
  await counter.onAppInactive();
  expect(await counter.getTodayActiveTime()).toBe(430);
  pass(10 * minute);
  expect(await counter.getTodayActiveTime()).toBe(430);

  await counter.onAppActive();
  pass(20 * second);
  // 430 + 20. Asking moves the start of the running span, so leaving five seconds later adds 5 and
  // not 25.
  expect(await counter.getTodayActiveTime()).toBe(450);
  pass(5 * second);
  await counter.onAppInactive();
  expect(stored()).toEqual([9, 455]);
});

test("an app that is left at once stays inactive", async () => {
  // Both calls wait for the store and go on in the order they were made, so the app ends up
  // inactive and the minute that follows is not counted.
  await Promise.all([counter.onAppActive(), counter.onAppInactive()]);
  pass(minute);
  expect(await counter.getTodayActiveTime()).toBe(455);
});

test("a clock that is set back takes nothing away, and the place is checked all the same", async () => {
  await counter.onAppActive();
  pass(10 * second);
  setClock(-120 * minute);
  await counter.onAppInactive();
  // The date went back two hours, but performance.now ran on for 10 seconds: 455 + 10.
  expect(stored()).toEqual([9, 465]);
  const before = checks();
  // The last check now lies in the future by the date, which must not hold back the next one.
  await counter.checkLocationValid();
  expect(checks()).toBe(before + 1);
});

test("a new day starts with the seconds since midnight", async () => {
  vi.setSystemTime(new Date(2024, 4, 10, 8));
  await counter.onAppActive();
  // Eight hours of 3600 seconds. The 465 seconds of the day before are dropped.
  expect(await counter.getTodayActiveTime()).toBe(28_800);
  await counter.onAppInactive();
});

test("the place is checked every five minutes at most, with the address set for tests", async () => {
  // Leaves the check that onAppActive made in the previous test more than five minutes behind.
  pass(10 * minute);
  await preferences.setString("fake_ip", "1.2.3.4");
  await counter.checkLocationValid();
  pass(4 * minute);
  await counter.checkLocationValid();
  expect(checks()).toBe(1);
  expect(phone.requests[0]?.headers).toMatchObject({ "X-Forwarded-For": "1.2.3.4" });
  pass(2 * minute);
  // Six minutes after the last check that was sent; the call at four minutes did not restart the
  // pause.
  await counter.checkLocationValid();
  expect(checks()).toBe(2);
});

test("where the service is closed a notice says so, and its button closes the app", async () => {
  clock.mockRestore();
  const { screen } = await showHome();
  const check = async (body: object) => {
    phone.respond(`GET ${path}`, { status: 200, body });
    // Without this step the five-minute pause would swallow every check after the first.
    pass(10 * minute);
    await counter.checkLocationValid();
  };
  // A reply with an error code opens no notice although it says valid: false, and neither does one
  // without `valid`.
  await check({ code: 1, data: { valid: false } });
  await check({ code: 0, data: {} });
  await check({ code: 0, data: { valid: false, text: "夜间维护" } });
  // Both closed replies wait to show their notice. The first sets the flag, so the second, with
  // the default text, must not appear.
  await check({ code: 0, data: { valid: false } });
  await expect.poll(() => screen.textContent).toContain("夜间维护");
  expect(screen.textContent).not.toContain("维护中，暂时无法使用");

  const closes = () => phone.calls.filter(({ method }) => method === "closeApp").length;
  expect(closes()).toBe(0);
  buttonOf(screen, "知道了").click();
  await expect.poll(() => closes()).toBe(1);
});
