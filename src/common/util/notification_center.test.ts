/*
 * Checks when, in which order and to whom the notification center delivers. All tests share its
 * one instance and some observers are left in place, so each test uses events of its own. Handlers
 * run only after the posting code, which is why a test awaits `delivered` before it reads its log.
 */
import { expect, test } from "vitest";
import { NotificationCenter } from "@/common/util/notification_center";
import { wait } from "@/toolkit/timer";

const center = NotificationCenter.instance;

/** Writes down what reaches it; goes with the observer that it answers. */
function observe(
  name: string,
  event: "gotoClass" | "payResult" | "hero_finish",
  log: string[],
  then?: () => void,
): object {
  const observer = {};
  center.addObserverWithName(observer, event, ({ data }) => {
    log.push(`${name} ${String(data)}`);
    then?.();
  });
  return observer;
}

const delivered = () => wait(0);

test("each event reaches all handlers, oldest first, before the next event", async () => {
  const log: string[] = [];
  // Nobody has observed this event yet, so it is dropped and not kept for A.
  center.postNotificationWithName("gotoClass", { data: "too early" });
  observe("A", "gotoClass", log);
  observe("B", "gotoClass", log);
  center.postNotificationWithName("gotoClass", { data: "1" });
  center.postNotificationWithName("gotoClass", { data: "2" });
  // Added after both posts but before their delivery, and still hears neither: what counts is who
  // observes at the time of posting.
  observe("late", "gotoClass", log);
  log.push("posted");
  await delivered();
  expect(log).toEqual(["posted", "A 1", "B 1", "A 2", "B 2"]);
});

test("an event posted by a handler comes after those that wait already", async () => {
  const log: string[] = [];
  let posted = false;
  observe("A", "payResult", log, () => {
    // Posts only once; without the flag each delivery to A would post another event. B gets
    // "first" before anybody gets "second".
    if (!posted) center.postNotificationWithName("payResult", { data: "second" });
    posted = true;
  });
  observe("B", "payResult", log);
  center.postNotificationWithName("payResult", { data: "first" });
  await delivered();
  expect(log).toEqual(["A first", "B first", "A second", "B second"]);
});

test("a removed observer hears nothing more, not even what was posted before", async () => {
  const log: string[] = [];
  const page = observe("page", "hero_finish", log);
  center.addObserverWithName(page, "hero_start", () => log.push("other"));
  // Not tied to `page`, so it outlives `removeObserver(page)` and ends only with its own `cancel`.
  const subscription = center.addObserverForName("hero_finish", () => log.push("own"));
  center.postNotificationWithName("hero_finish");
  center.postNotificationWithName("hero_start");
  center.removeObserver(page);
  // An observer that was never registered is ignored.
  center.removeObserver({});
  await delivered();
  subscription.cancel();
  center.postNotificationWithName("hero_finish");
  await delivered();
  expect(log).toEqual(["own"]);
});
