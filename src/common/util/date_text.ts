/** "2020-3-9  08:05:03" */
export function dateTimeText(time: Date): string {
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].join("-");
  return `${day}  ${clockText(time)}`;
}

/** "08:05:03" */
export function clockText(time: Date): string {
  const parts = [time.getHours(), time.getMinutes(), time.getSeconds()];
  return parts.map((part) => String(part).padStart(2, "0")).join(":");
}
