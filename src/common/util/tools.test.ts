/*
 * Checks the pattern for automatic nicknames and the shortening of push times: colons go first,
 * then four characters are kept, so "21:30:15" becomes 213015 and then 2130.
 */
import { expect, test } from "vitest";
import { formatPushTime, isInvalidNickname } from "@/common/util/tools";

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
