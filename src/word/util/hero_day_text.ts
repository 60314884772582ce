const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);

/** The day of an event that comes: "下一场" for today, "明天", "后天", "3月9日". */
export function heroDayText(startTime: number, now: number): string {
  const days = Math.round((startOfDay(startTime) - startOfDay(now)) / 86_400_000);
  const start = new Date(startTime);
  const names = ["下一场", "明天", "后天"];
  return names[days] ?? `${start.getMonth() + 1}月${start.getDate()}日`;
}
