import type {
  PastEvent,
  PastEvents,
  Promotion,
  QuizEvent,
  Remark,
  Schedule,
} from "@/channels/service/hero";
import type { DataFrom } from "@/channels/service/route";
import { asInt, asList, asNumber, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";
import { HistoryWrongQuestions, required } from "@/word/model/hero_question";

// Times are in milliseconds.

/** A live quiz that all players take at the same time. */
export class HeroEvent {
  numQuestion: number | undefined;
  /** The prize pool. */
  reward = 0;
  duration = 0;

  constructor(
    readonly id: number,
    readonly startTime: number,
  ) {}

  static fromJson(this: void, json: unknown): HeroEvent | undefined {
    if (!isMap<QuizEvent>(json)) return undefined;
    const [id, start] = [asInt(json.id), asInt(json.start_time)];
    if (id === undefined || start === undefined) return undefined;
    const event = new HeroEvent(id, start * 1000);
    event.numQuestion = asInt(json.num_question);
    event.reward = asInt(json.reward) ?? 0;
    const seconds = asNumber(fieldsOf<QuizEvent["extra"]>(json.extra).duration);
    event.duration = Number.isInteger(seconds) ? (seconds ?? 0) * 1000 : 0;
    return event;
  }

  get endTime(): number {
    return this.startTime + this.duration;
  }
}

/** The events that have not ended, in the order of their start. */
export class HeroEvents {
  /** On the service's clock, in whole seconds. */
  timestamp: number | undefined;
  events: HeroEvent[] = [];

  static fromJson(this: void, json: Unread<Schedule>): HeroEvents {
    const schedule = new HeroEvents();
    const seconds = asInt(json.timestamp);
    schedule.timestamp = seconds === undefined ? undefined : seconds * 1000;
    const { events } = json;
    schedule.events = events === null ? [] : required(asList(events, HeroEvent.fromJson));
    return schedule;
  }
}

/** A past event, to be replayed. */
export class HistoryEvent extends HistoryWrongQuestions {
  readonly eventId: number | undefined;
  readonly eventName: string;
  /** From the end of a question to the next one's start. */
  readonly extraTime: number;
  readonly reward: number;
  /** The players who passed. */
  readonly passedCnt: number;

  constructor(json: Unread<PastEvent>) {
    super(json);
    this.eventId = asInt(json.event_id);
    this.eventName = asText(json.event_name) ?? "";
    this.extraTime = asInt(json.extra_time) ?? 3000;
    this.reward = asInt(json.reward) ?? 0;
    this.passedCnt = asInt(json.passed_cnt) ?? 0;
  }
}

/** One of the remarks that run along with the film. */
export interface Barrage {
  text: string;
  avatar: string;
}

function readBarrage(json: unknown): Barrage | undefined {
  if (!isMap<Remark>(json)) return undefined;
  return { text: asText(json.text) ?? "", avatar: asText(json.avatar) ?? "" };
}

/** What the lobby plays before an event. */
export class EventWarmUp {
  historyEvent: HistoryEvent | undefined;
  /** A film's id. */
  vid: string | undefined;
  broadcasts: Barrage[] | undefined;

  static fromJson(this: void, json: DataFrom<"GET /qz_word/v1/event_warm_up">): EventWarmUp {
    const warmUp = new EventWarmUp();
    const { history_events: history, promotion_videos: promotion } = json;
    const [past] =
      isMap<PastEvents>(history) && Array.isArray(history.events) ? history.events : [];
    if (isMap<PastEvent>(past)) warmUp.historyEvent = new HistoryEvent(past);
    if (!isMap<Promotion>(promotion) || !Array.isArray(promotion.videos)) return warmUp;
    const [film]: unknown[] = promotion.videos;
    if (isMap<Promotion["videos"][number]>(film)) warmUp.vid = asText(film.vid);
    const broadcasts = asList(promotion.broadcasts, readBarrage);
    if (broadcasts?.length) warmUp.broadcasts = broadcasts;
    return warmUp;
  }

  get canReplayVideo(): boolean {
    return this.vid !== undefined && this.broadcasts !== undefined;
  }

  get canReplayEvent(): boolean {
    return this.historyEvent !== undefined;
  }
}
