import { serviceClock } from "@/common/util/service_clock";

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);

/** 0 for a time of today, 1 for one of tomorrow. */
export const daysUntil = (time: number) =>
  Math.round((startOfDay(time) - startOfDay(serviceClock.now())) / 86_400_000);

/** The day of an event that comes: "下一场" for today, "明天", "后天", "3月9日". */
export function heroDayText(startTime: number): string {
  const start = new Date(startTime);
  const names = ["下一场", "明天", "后天"];
  return names[daysUntil(startTime)] ?? `${start.getMonth() + 1}月${start.getDate()}日`;
}
