/*
 * Checks the date texts against a clock frozen on a Wednesday, since the formatters read the
 * current time themselves. The table runs each moment through the message, conversation list and
 * wallet forms side by side, which shows where they part. Two further tests cover the start of a
 * week and the full timestamp.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  formatDateTimeForConversation,
  formatDateTimeForMessage,
  formatWithdrawDateTime,
  formDateTimeForWithDraw,
} from "@/im/util/date_format_utils";

/**
 * Months count from zero, so this is 11 March.
 */
const wednesday = new Date(2020, 2, 11, 10, 0);

beforeEach(() => vi.useFakeTimers({ now: wednesday }));
afterEach(() => vi.useRealTimers());

// Tomorrow reads as today because its day difference is -1. Monday 2 March gets a date, not a
// weekday, as it belongs to an earlier week.
test.each([
  [new Date(2020, 2, 11, 0, 5), "今天 上午0:05", "上午0:05", "今天"],
  [new Date(2020, 2, 12, 18, 0), "今天 晚上6:00", "晚上6:00", "今天"],
  [new Date(2020, 2, 10, 23, 59, 59, 900), "昨天 晚上11:59", "昨天", "昨天"],
  [new Date(2020, 2, 10, 8, 0), "昨天 上午8:00", "昨天", "昨天"],
  [new Date(2020, 2, 9, 13, 5), "周一 下午1:05", "周一", "3月9日"],
  [new Date(2020, 2, 8, 12, 10), "3月8日 中午12:10", "3月8日", "3月8日"],
  [new Date(2020, 2, 5, 17, 59), "3月5日 下午5:59", "3月5日", "3月5日"],
  [new Date(2020, 2, 2, 9, 0), "3月2日 上午9:00", "3月2日", "3月2日"],
  [new Date(2019, 11, 31, 23, 59), "2019年12月31日 晚上11:59", "2019年12月31日", "2019年12月31日"],
])("on a Wednesday %s reads %s, in a list %s, in the wallet %s", (time, message, row, day) => {
  expect(formatDateTimeForMessage(time.getTime())).toBe(message);
  expect(formatDateTimeForConversation(time.getTime())).toBe(row);
  expect(formatWithdrawDateTime(time)).toBe(day);
});

test("on a Monday nothing older than yesterday has the name of a weekday", () => {
  vi.setSystemTime(new Date(2020, 2, 9, 10));
  // Sunday is yesterday here; Saturday, two days back, falls through to its date.
  expect(formatDateTimeForConversation(new Date(2020, 2, 8, 9).getTime())).toBe("昨天");
  expect(formatDateTimeForConversation(new Date(2020, 2, 7, 9).getTime())).toBe("3月7日");
});

test("a withdrawal is dated to the second", () => {
  const time = new Date(2020, 2, 5, 9, 7, 3).getTime();
  expect(formDateTimeForWithDraw(time)).toBe("2020-03-05 09:07:03");
});
