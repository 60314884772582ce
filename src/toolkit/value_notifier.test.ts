/*
 * Pins down which changes the listeners of a `ValueNotifier` hear of and in what order, and what
 * becomes of a notification when listeners come, go or dispose of the notifier in the midst of it.
 */
import { expect, test } from "vitest";
import { ValueNotifier } from "@/toolkit/value_notifier";

test("listeners hear of another value at once and in order, and not of the same one", () => {
  const notifier = new ValueNotifier(1);
  const heard: string[] = [];
  notifier.addListener(() => heard.push(`a${notifier.value}`));
  notifier.addListener(() => heard.push(`b${notifier.value}`));
  notifier.value = 1;
  notifier.value = 2;
  expect(heard).toEqual(["a2", "b2"]);
});

test("a listener added during a notification waits for the next, a removed one hears nothing", () => {
  const notifier = new ValueNotifier(0);
  const heard: string[] = [];
  const removed = () => heard.push("removed");
  const added = () => heard.push("added");
  const first = () => {
    notifier.removeListener(first);
    notifier.removeListener(removed);
    notifier.addListener(added);
  };
  notifier.addListener(first);
  notifier.addListener(removed);
  notifier.addListener(() => heard.push("last"));
  notifier.notifyListeners();
  // The round goes over a copy taken at its start, which lacks `added`; `removed` is in the copy
  // but no longer registered when its turn comes.
  expect(heard).toEqual(["last"]);
  notifier.notifyListeners();
  expect(heard).toEqual(["last", "last", "added"]);
});

test("a listener registered twice is called twice, and removed one at a time", () => {
  const notifier = new ValueNotifier(0);
  let calls = 0;
  const listener = () => void calls++;
  notifier.addListener(listener);
  notifier.addListener(listener);
  notifier.notifyListeners();
  expect(calls).toBe(2);
  notifier.removeListener(listener);
  notifier.notifyListeners();
  // Two calls came from the first round, and one more from the registration that is left.
  expect(calls).toBe(3);
});

test("nobody hears anything after the disposal, not even in the same notification", () => {
  const notifier = new ValueNotifier(0);
  let calls = 0;
  notifier.addListener(() => notifier.dispose());
  notifier.addListener(() => calls++);
  notifier.value = 1;
  notifier.value = 2;
  // The first listener clears the registrations while the value 1 is being told, so the second is
  // skipped; the value 2 finds nobody.
  expect(calls).toBe(0);
});
