import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";

export const pausesOfPages: readonly number[] = [1000, 3000, 10_000];

/** When to try again what has failed: after some pauses, and with each new connection. */
export class Retries {
  private failures = 0;
  /** How many there had been when the last try failed. */
  private connections = 0;
  private waiting: Promise<void> | undefined;

  /** `longest` lies between all later tries; without it these wait for a connection. */
  constructor(private readonly longest = Infinity) {}

  /** For a success: the next failure is the first one again. */
  reset(): void {
    this.failures = 0;
    this.waiting = undefined;
  }

  /** Settles when it is time for another try, for all who ask meanwhile at once. */
  next(): Promise<void> {
    if (this.waiting) return this.waiting;
    const waiting: Promise<void> = this.pause().finally(() => {
      if (this.waiting === waiting) this.waiting = undefined;
    });
    this.waiting = waiting;
    return waiting;
  }

  private async pause(): Promise<void> {
    const network = ReachabilityPlugin.instance;
    // A try that was under way when one came may have failed for want of it.
    if (network.connections !== this.connections) this.failures = 0;
    this.connections = network.connections;
    await network.nextConnection(pausesOfPages[this.failures++] ?? this.longest);
  }
}
