const aheadKey = "service/clock_ahead";

/** The service's own clock, in milliseconds since the epoch. */
export const nowMs = () => Date.now() + clockAhead();

/** In seconds since the epoch. */
export const now = () => Math.floor(nowMs() / 1000);

/** By how many milliseconds it is ahead of the phone's. */
export function clockAhead(): number {
  return Number(localStorage.getItem(aheadKey));
}

export function setClockAhead(time: number): void {
  localStorage.setItem(aheadKey, String(time));
}
