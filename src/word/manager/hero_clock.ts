interface ReplyFacts {
  /** When the request left, as `performance.now()` counts. */
  sentAt: number;
  /** The unit of the service's time, in milliseconds. */
  precision: 1 | 1000;
}

/**
 * The service's clock, on which the live quiz runs. Nobody can set it, but it stands still while
 * the phone sleeps, so who comes back asks the service again.
 */
export class HeroClock {
  private offset: number;

  constructor(private readonly ticks = () => performance.now()) {
    this.offset = Date.now() - ticks();
  }

  now(): number {
    return Math.round(this.ticks() + this.offset);
  }

  /** What `performance.now()` counts at a time of the service's. */
  toTicks(time: number): number {
    return time - this.offset;
  }

  /** Takes the service's time from a reply. Its way here can only make it too small. */
  learn(time: number, { sentAt, precision }: ReplyFacts): void {
    const least = time - this.ticks();
    const most = time + precision - sentAt;
    this.offset = this.offset <= most ? Math.max(this.offset, least) : least;
  }
}

export const heroClock = new HeroClock();
