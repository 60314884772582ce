interface ReplyFacts {
  /** When the request left, as `performance.now()` counts. */
  sentAt: number;
  /** The unit of the service's time, in milliseconds. */
  precision: 1 | 1000;
}

/**
 * The service's clock, as the schedule of the live quiz tells it. Nobody can set it, but it stands
 * still while the phone sleeps, so who comes back asks the service again.
 */
export class ServiceClock {
  private offset: number;
  /** How far it was ahead of the phone's clock, which goes on while the phone sleeps. */
  private lead = 0;
  /** Whether the service has told its time since the app was started. */
  isKnown = false;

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

  /** How long ago a time of the service's was, also before the service is asked again. */
  ageOf(time: number): number {
    return Date.now() + this.lead - time;
  }

  /** Takes the service's time from a reply. Its way here can only make it too small. */
  learn(time: number, { sentAt, precision }: ReplyFacts): void {
    const least = time - this.ticks();
    const most = time + precision - sentAt;
    this.offset = this.offset <= most ? Math.max(this.offset, least) : least;
    this.lead = this.now() - Date.now();
    this.isKnown = true;
  }
}

export const serviceClock = new ServiceClock();
