import { films } from "./content/films";
import { answerTime, extraTime, type HeroEvent } from "./hero_event";
import { prizeOf, roundOf } from "./hero_play";
import { onlineAt } from "./hero_players";
import { nowMs } from "./now";
import { people } from "./people";

/** The questions of an event. The answers to the first of them are known. */
export function heroQuestionsOf({ id, questions }: HeroEvent, known: number) {
  return questions.map(({ text, options, answer }, place) => ({
    id: 10 * id + place,
    text,
    options,
    event_id: id,
    duration: answerTime,
    sequence: place + 1,
    ...(place < known && { answer }),
  }));
}

/** How a question was answered. */
export function heroStatisticsOf(event: HeroEvent, sequence: number) {
  const { options, revivals, heroes, fails } = roundOf(event, sequence);
  const online = onlineAt(event, event.endOf(sequence));
  return {
    options,
    revival_cnt: revivals,
    user_count: { online_cnt: online, hero_cnt: heroes, fail_cnt: fails },
  };
}

/** The questions of a past event from one on, with all that is known of them. */
export function heroHistoryOf(event: HeroEvent, from = 1) {
  const questions = heroQuestionsOf(event, event.questions.length).slice(from - 1);
  const statistics = questions.map(({ id, sequence }) => [id, heroStatisticsOf(event, sequence)]);
  return { questions, question_statis: Object.fromEntries(statistics) };
}

const shown = [films.hello, films.coffee, films.airport];
const remarks = [
  "上一场拿了奖金，这场继续！",
  "第一次玩，有点紧张",
  "复活卡准备好了吗？",
  "昨天倒在最后一题，今天再来",
  "坐等开场",
  "背了三天单词，就为了这一刻",
  "Good luck, everyone!",
  "有没有一起组队的",
  "这个句子我会读",
  "英雄榜上见",
  "别紧张，看清题目再选",
  "我妈妈也在玩，哈哈",
];

let warmUps = 0;

/** What the lobby plays: a film and a past event by turns. */
export function nextHeroWarmUp(last: HeroEvent) {
  const turn = warmUps++;
  if (turn % 2 === 1) {
    const event = {
      ...heroHistoryOf(last),
      event_id: last.id,
      event_name: last.name,
      extra_time: extraTime,
      reward: prizeOf(last),
      passed_cnt: roundOf(last, last.questions.length).heroes,
    };
    return { history_events: { events: [event] } };
  }
  const fans = people.all();
  const first = Math.floor(nowMs() / 60_000);
  const broadcasts = remarks.map((text, place) => {
    const fan = fans[(first + place) % fans.length];
    return { text, avatar: fan?.avatar };
  });
  const film = shown[(turn / 2) % shown.length] ?? films.hello;
  return { promotion_videos: { videos: [{ vid: film.id }], broadcasts } };
}
