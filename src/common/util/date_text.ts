import { twoDigits } from "@/common/util/number_text";
import { asInt } from "@/toolkit/json";

/** "2020-3-9  08:05:03"; undefined for what is no time in seconds since the epoch. */
export function dateTimeText(seconds: unknown): string | undefined {
  const time = new Date((asInt(seconds) ?? NaN) * 1000);
  if (Number.isNaN(time.getTime())) return undefined;
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].join("-");
  return `${day}  ${clockText(time)}`;
}

/** "08:05:03" */
export function clockText(time: Date): string {
  const parts = [time.getHours(), time.getMinutes(), time.getSeconds()];
  return parts.map(twoDigits).join(":");
}

/** "2020.06.01" */
export function dayText(day: Date): string {
  return [day.getFullYear(), twoDigits(day.getMonth() + 1), twoDigits(day.getDate())].join(".");
}

/** Whether two times, in milliseconds since the epoch, are of the same calendar day. */
export function isSameDay(one: number, other: number): boolean {
  return new Date(one).toDateString() === new Date(other).toDateString();
}
