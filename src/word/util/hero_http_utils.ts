import {
  advancedGetWithDetail,
  advancedPostWithDetail,
  ask,
  badData,
  get,
  messageOf,
  type Params,
  type Result,
} from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";
import { heroClock } from "@/word/manager/hero_clock";
import { EventWarmUp, type HeroEvent, HeroEvents } from "@/word/model/hero_event";
import {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";
import { type HeroAnswer, HeroRefusal, type HeroService } from "@/word/model/hero_service";

// A failure of any of these is an `Error` whose message is the text to show.

const tag = "hero_http_utils";
const rewardNotReady = 5088;

/** As the service told them last. */
let schedule: HeroEvent[] = [];

interface RequestOptions {
  send?: typeof advancedGetWithDetail;
  params?: Params;
}

function request<T>(
  path: string,
  read: (data: JsonMap) => T,
  { send = advancedGetWithDetail, params }: RequestOptions = {},
): Promise<T> {
  return new Promise((resolve, reject) => {
    const take = ({ code, msg, data }: Result<T>) => {
      if (code === 0 && data !== null) return resolve(data);
      const text = code === 0 ? badData : msg;
      void Alog.error(tag, `${path}, code: ${code}, msg: ${text}`);
      reject(new HeroRefusal(text));
    };
    const onFailure = (text: string) => reject(new Error(text));
    void send(`/qz_word/v1/${path}`, read, take, { params, onFailure });
  });
}

const timestamp = () => ({ timestamp: Date.now() });

export function getHeroEvents(): Promise<HeroEvents> {
  const sentAt = Date.now();
  return request("event", (data) => {
    const reply = HeroEvents.fromJson(data);
    const { timestamp: time, events } = reply;
    if (time !== undefined) heroClock.learn(time, { sentAt, precision: 1000 });
    schedule = events;
    const [first] = events;
    void Alog.info(
      "HeroStart",
      `parse hero events server time:${time},${first?.startTime ?? null}`,
    );
    return reply;
  });
}

export function getEventWarmUp(): Promise<EventWarmUp> {
  return request("event_warm_up", EventWarmUp.fromJson);
}

/** The title and the text that ask the learner to allow notifications. */
export function getHeroPushText(): Promise<[title: string | undefined, text: string | undefined]> {
  return request("text_info", ({ push_notice: notice }) =>
    isMap(notice) ? [asText(notice.title), asText(notice.content)] : [undefined, undefined],
  );
}

function questions(eventId: number): Promise<HeroQuestions> {
  const sentAt = Date.now();
  const read = (data: JsonMap) => {
    const reply = HeroQuestions.fromJson(data);
    const { timestamp: time, isStarted } = reply;
    if (time !== undefined) heroClock.learn(time, { sentAt, precision: 1 });
    const start = schedule.find(({ id }) => id === eventId)?.startTime;
    const times = `startTime:${textOf(start)},timestamp:${textOf(time)}`;
    void Alog.info("HeroStart", `${times},questions empty ? ${!isStarted}`);
    return reply;
  };
  return request(`event/${eventId}/question`, read, { params: timestamp() });
}

function answer({ eventId, sequence, choice, questionsLeft }: HeroAnswer) {
  void Alog.debug(tag, `postWordHeroAnswer choice: ${choice}`);
  const read = (data: JsonMap) => {
    const next = schedule.find(({ startTime }) => startTime > heroClock.now());
    const event = { questionsLeft, nextEventStartTime: next?.startTime };
    return HeroAnswerResponse.fromJson(data, event);
  };
  return request(`event/${eventId}/question/${sequence}/answer`, read, {
    send: advancedPostWithDetail,
    params: { choice, ...timestamp() },
  });
}

async function reward(eventId: number): Promise<number> {
  for (let triesLeft = 2; ; triesLeft--) {
    const reply = await ask(get, `/qz_word/v1/event/${eventId}/reward`);
    if (typeof reply === "string") throw new Error(reply);
    const { code, data } = reply;
    if (code === 0) return (isMap(data) ? asInt(data.reward) : undefined) ?? 0;
    if (code !== rewardNotReady || triesLeft === 0) throw new HeroRefusal(messageOf(reply));
    await wait(1000);
  }
}

const liveService: HeroService = {
  questions,
  answer,
  statistics: ({ eventId, sequence }) =>
    request(`event/${eventId}/question/${sequence}/statistics`, HeroAnswerStatistics.fromJson, {
      params: timestamp(),
    }),
  online: (eventId) =>
    request(`event/${eventId}/online`, ({ online_cnt: count }) => asInt(count) ?? 0),
  reward,
  cardInfo: () =>
    request("card_info", ({ revival_card_info: info }) => ResurrectionCardInfo.fromJson(info)),
};

/** Answers in the service's place while it is set, so that an event can be tried at any time. */
export const heroMock: { service?: HeroService | undefined } = {};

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
  const yuan = Math.trunc(fen / 100);
  if (yuan < 10_000) return String(yuan);
  return yuan % 10_000 === 0 ? String(yuan / 10_000) : (yuan / 10_000).toFixed(1);
}
