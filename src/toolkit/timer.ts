import { Completer } from "@/toolkit/completer";

/** A browser rings at once when it is to wait longer. */
const longestWait = 2 ** 31 - 1;
const wakingTime = 1000;

/** A timer that knows whether it still has something to do. */
export class Timer {
  private id: ReturnType<typeof setTimeout> | undefined;
  private active = true;
  private due: number;
  /** What was left when it was put to rest. */
  private left: number | undefined;

  private constructor(
    delay: number,
    private readonly run: (timer: Timer) => void,
    private readonly period?: number,
  ) {
    this.due = performance.now() + delay;
    this.wait(delay);
  }

  static once(delay: number, callback: () => void): Timer {
    return new Timer(delay, callback);
  }

  /** What has been missed, on a busy phone or in the background, is not made up for. */
  static periodic(period: number, callback: (timer: Timer) => void): Timer {
    return new Timer(period, callback, period);
  }

  get isActive(): boolean {
    return this.active;
  }

  cancel(): void {
    this.active = false;
    clearTimeout(this.id);
  }

  /** Keeps what is left until `goOn`. */
  rest(): void {
    if (!this.active || this.left !== undefined) return;
    clearTimeout(this.id);
    this.left = Math.max(this.due - performance.now(), 0);
  }

  goOn(): void {
    if (!this.active || this.left === undefined) return;
    const { left } = this;
    this.left = undefined;
    this.due = performance.now() + left;
    this.wait(left);
  }

  private wait(delay: number): void {
    const rest = delay - longestWait;
    this.id =
      rest > 0
        ? setTimeout(() => this.wait(rest), longestWait)
        : setTimeout(() => this.ring(), delay);
  }

  private ring(): void {
    const { period } = this;
    if (period === undefined) this.active = false;
    else {
      const now = performance.now();
      this.due = Math.max(this.due + period, now);
      this.wait(this.due - now);
    }
    this.run(this);
  }
}

export const wait = (time: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, time));

/** In whole milliseconds, from a time of `performance.now()`; 0 for what has not begun. */
export const elapsedSince = (start = performance.now()): number =>
  Math.round(performance.now() - start);

/** Throws when there is no answer in time, so that nobody waits for ever. */
export async function within<T>(time: number, answer: Promise<T>): Promise<T> {
  const late = new Completer<never>();
  const end = () => late.completeError(new Error("No answer in time"));
  // When a phone wakes, timers come before the answers that have waited.
  let timer = Timer.once(time, () => (timer = Timer.once(wakingTime, end)));
  try {
    return await Promise.race([answer, late.promise]);
  } finally {
    timer.cancel();
  }
}

/**
 * Begins once more beside what is slow or lost, after each pause. The first success counts, a
 * failure only when nothing else is on its way.
 */
export async function insist<T extends NonNullable<unknown>>(
  pauses: readonly number[],
  begin: () => Promise<T>,
): Promise<T> {
  const tries = [begin()];
  const first = () =>
    Promise.any(tries).catch((error: AggregateError) => Promise.reject(error.errors.at(-1)));
  for (const pause of pauses) {
    const late = new Completer<undefined>();
    const timer = Timer.once(pause, () => late.complete(undefined));
    const result = await Promise.race([first(), late.promise]).finally(() => timer.cancel());
    if (result !== undefined) return result;
    tries.push(begin());
  }
  return first();
}
