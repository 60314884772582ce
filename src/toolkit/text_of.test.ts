/*
 * Checks the text that `textOf` gives, from plain numbers to nested containers and instances with
 * a `toString` of their own.
 */
import { expect, test } from "vitest";
import { textOf } from "@/toolkit/text_of";

class Point {
  toString() {
    return "here";
  }
}

test.each([
  ["a text", "a text"],
  [null, "null"],
  [undefined, "null"],
  [false, "false"],
  [12.5, "12.5"],
  [123456789012345680000, "123456789012345680000"],
  [0.0000001, "0.0000001"],
  [-0.000000125, "-0.000000125"],
  [[1, "b", [null]], "[1, b, [null]]"],
  [Uint8Array.of(1, 255), "[1, 255]"],
  [{ a: 1, b: { c: [true] } }, "{a: 1, b: {c: [true]}}"],
  [new Map<unknown, unknown>([[1, undefined]]), "{1: null}"],
  [{}, "{}"],
  [new TypeError("no"), "TypeError: no"],
  [[new Point()], "[here]"],
])("%o is written as %s", (value, text) => {
  expect(textOf(value)).toBe(text);
});

test("data with a member called toString does no harm", () => {
  // The parsed object still has Object.prototype, so it is written member by member, and its own
  // `toString`, a number, is never called.
  expect(textOf(JSON.parse('{"toString": 1}'))).toBe("{toString: 1}");
});
