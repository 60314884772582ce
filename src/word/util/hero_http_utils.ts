/*
 * Asks the service for everything the live quiz needs and turns each reply into a model or a text.
 * Fetching the events fills `schedule` and sets the service clock; `questions` and `answer` rely
 * on both later, so the events should be fetched first. Callers go through `heroService`, which
 * hands each call to the mock if one is set and to `liveService` otherwise.
 */
import type { Notice, RevivalCards } from "@/channels/service/hero";
import type { DataFrom } from "@/channels/service/route";
import { ask, askFor, get, isRefusal, post, readReply } from "@/common/util/http_util";
import { serviceClock } from "@/common/util/service_clock";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";
import { EventWarmUp, type HeroEvent, HeroEvents } from "@/word/model/hero_event";
import {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";
import type { HeroAnswer, HeroAnswerReply, HeroService } from "@/word/model/hero_service";

// What cannot be had is answered by a text to show.

const root = "/qz_word/v1";
const rewardTries = 3;

/** As the service told them last. */
let schedule: HeroEvent[] = [];

/**
 * This is the device's own time, not the corrected time of `serviceClock`.
 */
const timestamp = () => ({ timestamp: Date.now() });

/**
 * Every reply that can be read replaces the whole schedule; after a failure the former one stays.
 * The moment of sending is taken before the request, from a clock that does not jump when the
 * device's time is changed, so that `learn` can allow for the journey.
 */
export function getHeroEvents(): Promise<HeroEvents | string> {
  const sentAt = performance.now();
  return askFor(get, `${root}/event`, (data) => {
    const reply = HeroEvents.fromJson(data);
    const { timestamp: time, events } = reply;
    if (time !== undefined) serviceClock.learn(time, { sentAt, precision: 1000 });
    schedule = events;
    const [first] = events;
    void Alog.info(
      "HeroStart",
      `parse hero events server time:${time},${first?.startTime ?? null}`,
    );
    return reply;
  });
}

export function getEventWarmUp(): Promise<EventWarmUp | string> {
  return askFor(get, `${root}/event_warm_up`, EventWarmUp.fromJson);
}

interface PushText {
  title: string | undefined;
  content: string | undefined;
}

/** What asks the learner to allow notifications. */
export function getHeroPushText(): Promise<PushText | string> {
  return askFor(get, `${root}/text_info`, ({ push_notice: notice }) =>
    isMap<Notice>(notice)
      ? { title: asText(notice.title), content: asText(notice.content) }
      : undefined,
  );
}

/**
 * Sets the clock anew, with a precision of 1 where the list of events has 1000. The start time
 * from the schedule serves the log only, so an event that is not listed there can still be asked
 * for.
 */
function questions(eventId: number): Promise<HeroQuestions | string> {
  const sentAt = performance.now();
  const read = (data: DataFrom<"GET /qz_word/v1/event/:id/question">) => {
    const reply = HeroQuestions.fromJson(data);
    const { timestamp: time, isStarted } = reply;
    if (time !== undefined) serviceClock.learn(time, { sentAt, precision: 1 });
    const start = schedule.find(({ id }) => id === eventId)?.startTime;
    const times = `startTime:${textOf(start)},timestamp:${textOf(time)}`;
    void Alog.info("HeroStart", `${times},questions empty ? ${!isStarted}`);
    return reply;
  };
  return askFor(get, `${root}/event/${eventId}/question`, read, timestamp());
}

/**
 * Uses `ask` and `readReply` apart, because `isFinal` needs the raw reply besides what was read
 * from it. An answer is final once there is a verdict or the service refuses it; any other text
 * means that it may be sent again.
 */
async function answer(given: HeroAnswer): Promise<HeroAnswerReply> {
  const { eventId, sequence, choice, questionsLeft } = given;
  void Alog.debug("hero_http_utils", `postWordHeroAnswer choice: ${choice}`);
  const reply = await ask(post, `${root}/event/${eventId}/question/${sequence}/answer`, {
    choice,
    ...timestamp(),
  });
  // Takes the first match in the schedule's order. With an empty schedule, or none to come, the
  // verdict gets no next start time.
  const next = schedule.find(({ startTime }) => startTime > serviceClock.now());
  const event = { questionsLeft, nextEventStartTime: next?.startTime };
  const verdict = readReply(reply, (data) => HeroAnswerResponse.fromJson(data, event));
  return { verdict, isFinal: typeof verdict !== "string" || isRefusal(reply) };
}

/** The service may still be counting the heroes. */
async function reward(eventId: number): Promise<number | string> {
  // Asks up to three times with a second between, so two waits at most. A prize or a refusal ends
  // it at once, and after the third try the caller gets that try's text.
  for (let tries = 1; ; tries++) {
    const reply = await ask(get, `${root}/event/${eventId}/reward`);
    const share = readReply(reply, ({ reward: fen }) => asInt(fen));
    if (typeof share === "number" || isRefusal(reply) || tries === rewardTries) return share;
    await wait(1000);
  }
}

const liveService: HeroService = {
  questions,
  answer,
  statistics: ({ eventId, sequence }) =>
    askFor(
      get,
      `${root}/event/${eventId}/question/${sequence}/statistics`,
      HeroAnswerStatistics.fromJson,
      timestamp(),
    ),
  online: (eventId) =>
    askFor(get, `${root}/event/${eventId}/online`, ({ online_cnt: count }) => asInt(count)),
  reward,
  cardInfo: () =>
    askFor(get, `${root}/card_info`, ({ revival_card_info: info }) =>
      isMap<RevivalCards>(info) ? ResurrectionCardInfo.fromJson(info) : undefined,
    ),
};

/** Answers in the service's place while it is set, so that an event can be tried at any time. */
export const heroMock: { service?: HeroService | undefined } = {};

/**
 * Looked up at every call, so setting or clearing the mock also takes effect for those who already
 * hold `heroService`.
 */
const current = () => heroMock.service ?? liveService;

export const heroService: HeroService = {
  questions: (eventId) => current().questions(eventId),
  answer: (given) => current().answer(given),
  statistics: (question) => current().statistics(question),
  online: (eventId) => current().online(eventId),
  reward: (eventId) => current().reward(eventId),
  cardInfo: () => current().cardInfo(),
};

/** A prize pool without its unit, which is 万 from 10000 yuan on: "9999", "3", "1.2". */
export function convertRewardToString(fen: number): string {
  // Cutting comes before the comparison: 999999 fen are 9999 yuan and still shown in yuan.
  const yuan = Math.trunc(fen / 100);
  if (yuan < 10_000) return String(yuan);
  // 30000 yuan give "3", while 12345 yuan give 1.2345 and so "1.2".
  return yuan % 10_000 === 0 ? String(yuan / 10_000) : (yuan / 10_000).toFixed(1);
}
