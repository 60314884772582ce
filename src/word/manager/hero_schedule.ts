import { twoDigits } from "@/common/util/number_text";
import { serviceClock } from "@/common/util/service_clock";
import { Alog } from "@/packages/zr_alog/alog";
import type { HeroEvent } from "@/word/model/hero_event";
import { heroDayText } from "@/word/util/hero_day_text";

/** Answers what runs and what comes, on the service's clock. Where there is none, an id is -1. */
export class HeroSchedule {
  /** Those that had not ended when the service was asked, in the order of their start. */
  heroEvents: readonly HeroEvent[] = [];
  /** Of the next event: "8888", or "1.3" with the unit "万". */
  prizePoolText = "";
  prizePoolUnit = "";

  getCurrentEventId(): number {
    const now = serviceClock.now();
    const running = ({ startTime, endTime }: HeroEvent) => startTime < now && now < endTime;
    return this.heroEvents.find(running)?.id ?? -1;
  }

  /** The first of the schedule, whether it runs or not. */
  getCurrentEvent(): HeroEvent | undefined {
    return this.heroEvents[0];
  }

  getEventById(id: number | undefined): HeroEvent | undefined {
    return this.heroEvents.find((event) => event.id === id);
  }

  getEventsAfter(): HeroEvent[] {
    const now = serviceClock.now();
    return this.heroEvents.filter(({ startTime }) => startTime > now);
  }

  getNextStartEventId(): number | undefined {
    return this.getEventsAfter()[0]?.id;
  }

  isNowOnGoing(): boolean {
    return this.getCurrentEventId() !== -1;
  }

  /** Until the running event ends; 0 when none runs. */
  getRefreshOnGoingDelay(): number {
    const running = this.getEventById(this.getCurrentEventId());
    return running ? running.endTime - serviceClock.now() : 0;
  }

  /** Whether an event runs or is still to come. */
  get hasEvents(): boolean {
    return this.timeLeft >= 0;
  }

  /** Until the last event ends. */
  protected get timeLeft(): number {
    return (this.heroEvents.at(-1)?.endTime ?? -Infinity) - serviceClock.now();
  }

  /** The whole seconds until the next event; 0 when none comes. */
  getCurrentCountDownSeconds({ printLog = false } = {}): number {
    const [next] = this.getEventsAfter();
    if (!next) return 0;
    const now = serviceClock.now();
    if (printLog) void Alog.info("HeroStart", `now time:${now},startTime:${next.startTime}`);
    return Math.floor((next.startTime - now) / 1000);
  }

  /** The day and the time of the next event, and sets the text of its prize pool. */
  getNextTitle(): [day: string, time: string] | [] {
    const [next] = this.getEventsAfter();
    if (!next) return [];
    const { reward, startTime } = next;
    const isLarge = reward >= 1_000_000;
    this.prizePoolText = isLarge
      ? (reward / 1_000_000).toFixed(1).replace(/\.0$/, "")
      : (reward / 100).toFixed(0);
    this.prizePoolUnit = isLarge ? "万" : "";
    const start = new Date(startTime);
    const time = `${start.getHours()}:${twoDigits(start.getMinutes())}`;
    return [heroDayText(startTime), time];
  }
}
