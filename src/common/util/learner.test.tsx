/*
 * Switches the current learner back and forth and checks which values, stores and watchers follow
 * the change and which outlive it. Both tests work on the one stay that the module shares, so the
 * order of the `setLearner` calls decides what each line may expect.
 */
import { expect, test } from "vitest";
import {
  learnerStore,
  nobody,
  OfLearner,
  phoneStore,
  setLearner,
  watchLearner,
} from "@/common/util/learner";

test("what is kept for one learner is out of sight for the next, and there again later", async () => {
  const ended: string[][] = [];
  const words = new OfLearner<string[]>(
    () => [],
    (value) => ended.push(value),
  );
  const isHere = watchLearner();
  words.value.push("rain");
  // No id was set so far, so this only fills in the id of the current stay. A new stay would have
  // ended the list with "rain" and turned `isHere` false.
  setLearner("anna");
  // The phone has found out who was there all the time.
  expect(isHere()).toBe(true);
  expect(words.value).toEqual(["rain"]);
  const store = await learnerStore();
  await store.setString("book", "travel");
  await (await phoneStore()).setString("book", "any");

  setLearner(nobody);
  expect(isHere()).toBe(false);
  expect(ended).toEqual([["rain"]]);
  expect(words.value).toEqual([]);
  expect((await learnerStore()).getString("book")).toBeUndefined();
  // What comes late is still hers.
  await store.setString("place", "7");

  setLearner("bella");
  expect((await learnerStore()).keys()).toEqual([]);
  (await learnerStore()).clear();
  setLearner("anna");
  expect((await learnerStore()).keys().sort()).toEqual(["book", "place"]);
  expect((await phoneStore()).getString("book")).toBe("any");
});

test("a record that comes late changes no learner", () => {
  setLearner(undefined);
  const isHere = watchLearner();
  setLearner("carla");
  expect(isHere()).toBe(true);
  setLearner(undefined);
  expect(isHere()).toBe(false);
  const isStillUnknown = watchLearner();
  // Somebody has been set before, so `nobody` after undefined is not taken for a late record: it
  // begins a new stay.
  setLearner(nobody);
  expect(isStillUnknown()).toBe(false);
});
