import { expect, test } from "vitest";
import {
  dynamicToList,
  formatPushTime,
  isEmptyList,
  isEmptyMap,
  isInvalidNickname,
  isNumeric,
  safeCallback,
} from "@/common/util/tools";

test("nothing and emptiness are the same to the emptiness checks", () => {
  expect([null, undefined, [], [0]].map(isEmptyList)).toEqual([true, true, true, false]);
  expect([null, undefined, {}, { a: null }].map(isEmptyMap)).toEqual([true, true, true, false]);
});

test("whole and decimal numbers are numeric, other texts are not", () => {
  expect(["12", "-3.5", " 7 ", "1e3"].every(isNumeric)).toBe(true);
  expect([null, "", " ", "12a", "1.2.3", "十"].some(isNumeric)).toBe(false);
});

test("only a whole name of the automatic form is an invalid nickname", () => {
  expect(isInvalidNickname("用户10086")).toBe(true);
  expect(["用户", "新用户1", "用户1号", "小米"].some(isInvalidNickname)).toBe(false);
});

test.each([
  [null, "9999"],
  ["", "9999"],
  ["21:30", "2130"],
  ["9:05", "905"],
  ["21:30:15", "2130"],
])("the push time %s is sent as %s", (time, sent) => {
  expect(formatPushTime(time)).toBe(sent);
});

test("a callback without a value gets no argument, a missing one is skipped", () => {
  const calls: unknown[][] = [];
  const callback = (...args: unknown[]) => void calls.push(args);
  safeCallback(callback, { value: 0 });
  safeCallback(callback, { value: null });
  safeCallback(callback);
  safeCallback(null, { value: 1 });
  expect(calls).toEqual([[0], [], []]);
});

test("a list is a copy of what came, or the default", () => {
  const came = [1, 2];
  expect(dynamicToList(came, [])).toEqual(came);
  expect(dynamicToList(came, [])).not.toBe(came);
  expect(dynamicToList(null, [3])).toEqual([3]);
});
