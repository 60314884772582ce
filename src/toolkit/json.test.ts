/*
 * Checks that `parseJson` keeps large whole numbers as text and otherwise agrees with
 * `JSON.parse`, and that the `as...` readers turn loose values into the wanted type or
 * `undefined`.
 */
import { expect, test } from "vitest";
import { asBool, asInt, asList, asNumber, asText, isMap, parseJson } from "@/toolkit/json";

// 9007199254740991 is the largest safe integer and stays a number. 9007199254740993 would be
// rounded to 9007199254740992, so it arrives as text.
test.each([
  ["9007199254740991", 9007199254740991],
  ["9007199254740993", "9007199254740993"],
  ["-9223372036854775808", "-9223372036854775808"],
  ["[1234567890123456789,12345678901234567890]", ["1234567890123456789", "12345678901234567890"]],
  ['{"id": 1234567890123456789 ,"n":-7}', { id: "1234567890123456789", n: -7 }],
])("%s keeps every digit", (json, value) => {
  expect(parseJson(json)).toEqual(value);
});

// A fraction or an exponent keeps a number from being quoted, however many digits it has.
test.each(["0.12345678901234567", "1234567890123456789.5", "-1234567890123456789e-3", "1e+20"])(
  "%s is a number as usual",
  (json) => {
    expect(parseJson(json)).toBe(JSON.parse(json));
  },
);

test("digits within texts and keys stay as they are", () => {
  // Escaped quotes and backslashes stand right beside the digits, so a wrongly found end of a
  // string would get digits inside it quoted.
  const value = {
    '1234567890123456789"': 'a ":1234567890123456789, \\',
    "\\\\": "1234567890123456789",
    b: ["\\", '\\"1234567890123456789,'],
  };
  expect(parseJson(JSON.stringify(value))).toEqual(value);
});

test("a long text with escapes beside a large number is read", () => {
  // 22 characters, 250,000 times: 5.5 million in one string.
  const text = '\\"\n1234567890123456789'.repeat(250_000);
  const json = `{"text":${JSON.stringify(text)},"id":1234567890123456789}`;
  const value = parseJson(json) as { text: string; id: string };
  // Compared outside `toBe`, so that a failure does not print the whole text.
  expect(value.text === text).toBe(true);
  expect(value.id).toBe("1234567890123456789");
});

// Quoting the digits would make the first two valid, which is why `parseJson` parses the untouched
// text first.
test.each(["{1234567890123456789:1}", "[01234567890123456789]", "1234567890123456789 1", '"', ""])(
  "%s is refused",
  (json) => {
    expect(() => parseJson(json)).toThrow(SyntaxError);
  },
);

test("the readers take what is meant and leave out what is not usable", () => {
  // `Number` would make 0 of "", " ", null and [], and 1 of true; the readers must not.
  const odd = [undefined, null, "", " ", "x", {}, [], true, Infinity];
  expect(odd.map(asNumber)).toEqual(odd.map(() => undefined));
  expect(odd.map(asInt)).toEqual(odd.map(() => undefined));
  expect([3.7, -3.7, "12", "12345678901234567000"].map(asInt)).toEqual([
    3, -3, 12, 12345678901234567000,
  ]);
  expect(asNumber("0.5")).toBe(0.5);
  expect([0, "0", "", null, undefined, {}, []].map(asText)).toEqual(["0", "0", "", ...Array(4)]);
  expect([true, false, 1, "true", null].map(asBool)).toEqual([true, false, ...Array(3)]);
  expect([{}, [], null, "x"].map(isMap)).toEqual([true, false, false, false]);
});

test("a list keeps the items that can be read", () => {
  expect(asList([1, null, "b", {}], asText)).toEqual(["1", "b"]);
  // Keys that look like indexes do not make an object a list.
  expect(asList({ 0: 1 }, asText)).toBeUndefined();
});
