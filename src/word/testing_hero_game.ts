import { HeroGame } from "@/word/manager/hero_game";
import type { HeroGamePorts, HeroGameView } from "@/word/manager/hero_game_ports";
import { HeroEvent } from "@/word/model/hero_event";
import { HeroQuestions } from "@/word/model/hero_question";
import type { JsonMap } from "@/toolkit/json";

const words = ["apple", "bridge", "cloud", "dream", "early", "forest", "garden", "honest"];

/** What the service says of an event of short questions. The right option is always the first. */
export function heroQuestionsJson({ count = 3, ...fields }: { count?: number } & JsonMap = {}) {
  const questions = words.slice(0, count).map((word, index) => ({
    id: 100 + index,
    text: `${word} 是什么意思？`,
    options: [`${word} 的意思`, "别的意思", "没有意思"],
    event_id: 7,
    duration: 10_000,
    sequence: index + 1,
  }));
  const user_count = { online_cnt: 500, hero_cnt: 500, fail_cnt: 0 };
  return { extra_time: 3000, cur_sequence: 1, user_count, questions, ...fields };
}

const never = () => new Promise<never>(() => {});

const still: HeroGamePorts & HeroGameView = {
  now: Date.now,
  after: () => () => {},
  service: {
    questions: never,
    answer: never,
    statistics: never,
    online: never,
    reward: never,
    cardInfo: never,
  },
  enterFrom: "test",
  sound() {},
  music() {},
  report() {},
  changed() {},
  loaded() {},
  paid() {},
  toast() {},
  showResult() {},
  leave() {},
};

/** A game that stands still, to try how a page draws it: `heroGameWith({ index: 2 })`. */
export function heroGameWith(fields: Partial<HeroGame>): HeroGame {
  const game = new HeroGame(new HeroEvent(7, Date.now()), still, still);
  const questions = HeroQuestions.fromJson(heroQuestionsJson({ count: 8 }));
  const endsAt = Date.now() + 10_000;
  return Object.assign(game, { phase: "open", questions, endsAt, heroes: 500, ...fields });
}
