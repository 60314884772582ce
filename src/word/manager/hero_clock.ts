interface ReplyFacts {
  /** When the request left, on the phone's clock. */
  sentAt: number;
  /** The unit of the service's time, in milliseconds. */
  precision: 1 | 1000;
}

/** The service's clock, on which the live quiz runs. */
export class HeroClock {
  private offset: number | undefined;

  constructor(private readonly device = () => Date.now()) {}

  now(): number {
    return this.device() + (this.offset ?? 0);
  }

  /** What the phone's clock shows at a time of the service's. */
  onDevice(time: number): number {
    return time - (this.offset ?? 0);
  }

  /** Takes the service's time from a reply. Its way here can only make it too small. */
  learn(time: number, { sentAt, precision }: ReplyFacts): void {
    const offset = time - this.device();
    const most = time + precision - sentAt;
    // Beyond the most that is possible, somebody has set the phone's clock meanwhile.
    const isKept = this.offset !== undefined && this.offset <= most;
    this.offset = isKept ? Math.max(this.offset ?? offset, offset) : offset;
  }
}

export const heroClock = new HeroClock();
