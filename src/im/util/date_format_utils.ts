/*
 * Turns moments into Chinese date and time texts relative to the current local day. Each formatter
 * reads the clock once and hands that value down, so all parts of one text agree on what today is.
 * The day is chosen by falling through from today or yesterday, to a weekday of this week, to a
 * calendar date; the wallet form skips the weekday step.
 */
import { clockText } from "@/common/util/date_text";
import { twoDigits } from "@/common/util/number_text";

/**
 * Monday comes first, matching the index that weekdayOf gives.
 */
const weekdays = ["周一", "周二", "周三", "周四", "周五", "周六", "周日"];
const dayLength = 86_400_000;

/** 今天 下午3:07 */
export function formatDateTimeForMessage(time: number): string {
  return formatDateTime(new Date(time));
}

/** 下午3:07 for today, else the day alone. */
export function formatDateTimeForConversation(time: number): string {
  return formatDateTime(new Date(time), { simplified: true });
}

function formatDateTime(time: Date, { simplified = false } = {}): string {
  const now = new Date();
  if (!simplified) return `${dayText(time, now)} ${timeText(time)}`;
  // A time later than today has a negative difference and so also shows its clock time.
  return daysBefore(time, now) < 1 ? timeText(time) : dayText(time, now);
}

export function formatWithdrawDateTime(time: Date): string {
  const now = new Date();
  return nearDayText(time, now) ?? calendarDate(time, now);
}

/** 2020-03-05 09:07:03 */
export function formDateTimeForWithDraw(time: number): string {
  const date = new Date(time);
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  return `${day.map(twoDigits).join("-")} ${clockText(date)}`;
}

function dayText(time: Date, now: Date): string {
  return nearDayText(time, now) ?? weekdayText(time, now) ?? calendarDate(time, now);
}

function nearDayText(time: Date, now: Date): string | undefined {
  const days = daysBefore(time, now);
  if (days < 1) return "今天";
  return days === 1 ? "昨天" : undefined;
}

/** Only for the days of this week, which began on Monday. */
function weekdayText(time: Date, now: Date): string | undefined {
  // Both conditions are needed. On Wednesday 11 March, Thursday 5 March is 6 days back but its
  // index 3 is not below 2; Monday 2 March has index 0 but is 9 days back.
  const isThisWeek = daysBefore(time, now) < 7 && weekdayOf(time) < weekdayOf(now);
  return isThisWeek ? weekdays[weekdayOf(time)] : undefined;
}

function calendarDate(time: Date, now: Date): string {
  // The year appears only when it differs from the current one.
  const year = time.getFullYear() === now.getFullYear() ? "" : `${time.getFullYear()}年`;
  return `${year}${time.getMonth() + 1}月${time.getDate()}日`;
}

function timeText(time: Date): string {
  const hour = time.getHours();
  // Hours 0 and 12 stay as they are, so 00:05 gives 上午0:05 and 13:05 gives 下午1:05.
  return `${periodOf(hour)}${hour > 12 ? hour - 12 : hour}:${twoDigits(time.getMinutes())}`;
}

function periodOf(hour: number): string {
  if (hour < 12) return "上午";
  if (hour === 12) return "中午";
  return hour < 18 ? "下午" : "晚上";
}

/**
 * getDay starts at Sunday with 0; the shift makes Monday 0 and Sunday 6.
 */
const weekdayOf = (time: Date) => (time.getDay() + 6) % 7;

// Counted in dates, as a day may have 23 or 25 hours.
function daysBefore(time: Date, now: Date): number {
  return (dateNumber(now) - dateNumber(time)) / dayLength;
}

/**
 * Local date fields placed on the UTC scale lie whole multiples of dayLength apart, so the
 * division gives an integer.
 */
const dateNumber = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate());
