/*
 * Fills a map of three entries and checks the order of its keys after each kind of access, and
 * which values reach `doBeforeRemoved`.
 */
import { expect, test } from "vitest";
import { SimpleLruMap } from "@/common/util/lru_map";

test("a full map gives up what was used longest ago", () => {
  const removed: number[] = [];
  const map = new SimpleLruMap<string, number>(3, {
    doBeforeRemoved: (value) => removed.push(value),
  });
  map.add("a", 1);
  map.add("b", 2);
  map.add("c", 3);
  // Reading "a" makes it the newest, so "b" is the one that "d" pushes out.
  expect([map.get("a"), map.get("x")]).toEqual([1, undefined]);
  map.add("d", 4);
  expect([map.keys, removed]).toEqual([["c", "a", "d"], [2]]);

  // A key that is there already moves to the end and pushes nothing out; the replaced 3 is not
  // reported as removed.
  map.add("c", 30);
  expect([map.keys, map.values, removed]).toEqual([["a", "d", "c"], [1, 4, 30], [2]]);
  map.remove("a");
  map.remove("a");
  expect([map.length, map.containsKey("a"), removed]).toEqual([2, false, [2, 1]]);
});
