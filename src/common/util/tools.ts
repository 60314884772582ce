/** How often pages saw the app pause without having taken note of its return. */
export const byPause = { count: 0 };

/** Whether it is the name that the service gives to those who chose none. */
export function isInvalidNickname(name: string): boolean {
  return /^用户\d+$/.test(name);
}

/** "21:30" as "2130"; without a time, one that never comes. */
export function formatPushTime(time: string | null | undefined): string {
  return time ? time.replaceAll(":", "").slice(0, 4) : "9999";
}
