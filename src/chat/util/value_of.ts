import type { Live } from "@/toolkit/live";
import { Timer } from "@/toolkit/timer";

/** Answers a value as soon as there is one, or undefined once the time is over. */
export function valueOf<T>(live: Live<T | undefined>, time: number): Promise<T | undefined> {
  if (live.value !== undefined) return Promise.resolve(live.value);
  return new Promise((resolve) => {
    const end = (value: T | undefined) => {
      stop();
      timer.cancel();
      resolve(value);
    };
    const stop = live.listen(end);
    const timer = Timer.once(time, () => end(undefined));
  });
}
