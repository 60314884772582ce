import { expect, test } from "vitest";
import { NotificationCenter } from "@/common/util/notification_center";

const center = NotificationCenter.instance;

/** Writes down what reaches it; goes with the observer that it answers. */
function observe(name: string, event: string, log: string[], then?: () => void): object {
  const observer = {};
  center.addObserverWithName(observer, event, ({ data }) => {
    log.push(`${name} ${String(data)}`);
    then?.();
  });
  return observer;
}

const delivered = () => new Promise((resolve) => setTimeout(resolve));

test("each event reaches all handlers, oldest first, before the next event", async () => {
  const log: string[] = [];
  center.postNotificationWithName("order", { data: "too early" });
  observe("A", "order", log);
  observe("B", "order", log);
  center.postNotificationWithName("order", { data: 1 });
  center.postNotificationWithName("order", { data: 2 });
  observe("late", "order", log);
  log.push("posted");
  await delivered();
  expect(log).toEqual(["posted", "A 1", "B 1", "A 2", "B 2"]);
});

test("an event posted by a handler comes after those that wait already", async () => {
  const log: string[] = [];
  let posted = false;
  observe("A", "chain", log, () => {
    if (!posted) center.postNotificationWithName("chain", { data: "second" });
    posted = true;
  });
  observe("B", "chain", log);
  center.postNotificationWithName("chain", { data: "first" });
  await delivered();
  expect(log).toEqual(["A first", "B first", "A second", "B second"]);
});

test("a removed observer hears nothing more, not even what was posted before", async () => {
  const log: string[] = [];
  const page = observe("page", "leave", log);
  center.addObserverWithName(page, "other", () => log.push("other"));
  const subscription = center.addObserverForName("leave", () => log.push("own"));
  center.postNotificationWithName("leave");
  center.postNotificationWithName("other");
  center.removeObserver(page);
  center.removeObserver({});
  await delivered();
  subscription.cancel();
  center.postNotificationWithName("leave");
  await delivered();
  expect(log).toEqual(["own"]);
});
