import { twoDigits } from "@/common/util/number_text";
import { asInt } from "@/toolkit/json";

/** Undefined for what is no time in seconds since the epoch. */
export function timeOf(seconds: unknown): Date | undefined {
  const time = new Date((asInt(seconds) ?? NaN) * 1000);
  return Number.isNaN(time.getTime()) ? undefined : time;
}

/** "2020-3-9  08:05:03"; undefined as `timeOf`. */
export function dateTimeText(seconds: unknown): string | undefined {
  const time = timeOf(seconds);
  if (!time) return undefined;
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].join("-");
  return `${day}  ${clockText(time)}`;
}

/** "08:05:03" */
export function clockText(time: Date): string {
  const parts = [time.getHours(), time.getMinutes(), time.getSeconds()];
  return parts.map(twoDigits).join(":");
}

/** How long something lasts, in minutes and seconds: "62:05". */
export function lengthText(milliseconds: number): string {
  const seconds = Math.trunc(milliseconds / 1000);
  return [Math.trunc(seconds / 60), seconds % 60].map(twoDigits).join(":");
}

/** "07:30" for "7:30:00"; undefined for what is no time of day. */
export function timeOfDay(text: string | undefined): string | undefined {
  const parts = /^(\d+):(\d+)/.exec(text?.trim() ?? "")?.slice(1);
  return parts?.map((part) => part.padStart(2, "0")).join(":");
}

/** "2020.06.01" */
export function dayText(day: Date): string {
  return [day.getFullYear(), twoDigits(day.getMonth() + 1), twoDigits(day.getDate())].join(".");
}

/** How long a stored time is past: for ever when it lies ahead, since the clock was set back. */
export function timeSince(time: number): number {
  const passed = Date.now() - time;
  return passed < 0 ? Infinity : passed;
}

/** Whether two times, in milliseconds since the epoch, are of the same calendar day. */
export function isSameDay(one: number, other: number): boolean {
  return new Date(one).toDateString() === new Date(other).toDateString();
}
