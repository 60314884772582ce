/*
 * Serves the live quiz, working out the state of an event from its number and the current time.
 * Path parameters become a HeroEvent and a question's sequence, and heroPlayOf adds the verdicts
 * stored for the learner. Only takeAnswer records new verdicts, while statistics are counted
 * afresh from drawn players and stored plays. Prizes are paid when a learner asks for the events
 * or the reward, since no timer does it.
 */
import type { Context } from "hono";
import type { HeroRoutes } from "@/channels/service/hero";
import { accountOf } from "./accounts";
import { failure, success } from "./envelope";
import { lookAtHeroCards } from "./hero_cards";
import { extraTime, HeroEvent } from "./hero_event";
import { heroHistoryOf, heroQuestionsOf, heroStatisticsOf, nextHeroWarmUp } from "./hero_history";
import { hasPassed, heroPlayOf, payHeroPrizes, prizeOf, takeAnswer } from "./hero_play";
import { onlineAt } from "./hero_players";
import { drawHeroRank } from "./hero_rank";
import { now, nowMs } from "./now";
import { serve } from "./serve";

const eventsAhead = 20;
/** The app opens an event up to a second before it starts. */
const questionsEarly = 2000;
/** The app shows the first question early where there is no time for a review. */
const firstAnswerEarly = 3000;
/**
 * Statistics come from 9 seconds into a question, while answers are taken for 13, so the counts
 * can still change.
 */
const statisticsEarly = 1000;

/**
 * All who are signed out share the id "guest", and with it one play per event and one stock of
 * cards.
 */
const learnerOf = (context: Context) => accountOf(context)?.id ?? "guest";
/**
 * An id that is no number gives NaN times and no questions, which the routes below have to turn
 * away.
 */
const eventOf = (context: Context) => new HeroEvent(Number(context.req.param("id")));
const sequenceOf = (context: Context) => Number(context.req.param("sequence"));

/** How far an event is, and how a learner stands in it. */
function standingOf(event: HeroEvent, learner: string) {
  // Read once, so that all fields describe the same moment.
  const time = nowMs();
  const sequence = event.sequenceAt(time);
  // Lags behind the sequence during answer time: 5 seconds into question 3 it is 2, and after 10
  // seconds it is 3.
  const finished = event.finishedAt(time);
  // A learner without answers gets an empty play that is not stored. If it were, roundOf would
  // count a mere onlooker among the fails.
  const play = heroPlayOf(event, learner);
  const given = play.verdicts[sequence];
  // She is online as well.
  const online = onlineAt(event, time) + 1;
  const start = { online_cnt: online, hero_cnt: online, fail_cnt: 0 };
  // The remaining time falls below zero while the answer is shown: 11 seconds into a question it
  // is -1000. Before any question is over, is_pre_passed is true for everyone.
  return {
    timestamp: time,
    extra_time: extraTime,
    user_count: finished > 0 ? heroStatisticsOf(event, finished).user_count : start,
    cur_sequence: sequence,
    ...(sequence > 0 && { remain_time: event.endOf(sequence) - time }),
    questions: heroQuestionsOf(event, finished),
    answer_info: {
      is_pre_answered: Object.keys(play.verdicts).some((answered) => Number(answered) < sequence),
      is_pre_passed: hasPassed(play, finished),
      is_cur_answered: given !== undefined,
      ...(given && {
        user_answer: given.choice,
        is_pass: given.isPass,
        is_revival: given.isRevival,
        answer: event.questions[sequence - 1]?.answer,
      }),
    },
    history_wrong_questions: {
      total_display_time: Math.max(event.startOf(1) - time, 0),
      per_question_time: 4000,
      // The hardest ones come last.
      ...heroHistoryOf(new HeroEvent(event.id - 1), 4),
    },
  };
}

/** The live quiz. Who is signed out can play too. */
export const hero = serve<HeroRoutes>({
  "GET /qz_word/v1/event": (context) => {
    payHeroPrizes(learnerOf(context));
    const { id: first } = HeroEvent.at(nowMs());
    // Events follow each other by number every six minutes, so twenty of them cover two hours.
    const events = Array.from({ length: eventsAhead }, (_, index) => new HeroEvent(first + index));
    return success(context, {
      timestamp: now(),
      events: events.map(({ id, startTime, endTime, questions, pool }) => ({
        id,
        start_time: startTime / 1000,
        num_question: questions.length,
        reward: pool,
        extra: { duration: (endTime - startTime) / 1000 },
      })),
    });
  },
  "GET /qz_word/v1/event/:id/question": (context) => {
    const event = eventOf(context);
    const time = nowMs();
    // Written as a negation so that a NaN start time ends here too.
    if (!(time >= event.startTime - questionsEarly)) {
      return success(context, { timestamp: time, questions: [] });
    }
    return success(context, standingOf(event, learnerOf(context)));
  },
  "POST /qz_word/v1/event/:id/question/:sequence/answer": async (context) => {
    const { choice } = await context.req.parseBody<Record<string, string>>();
    const event = eventOf(context);
    const sequence = sequenceOf(context);
    // Nothing is awaited from here until takeAnswer has stored the verdict, so a second request
    // finds the first one's answer.
    const play = heroPlayOf(event, learnerOf(context));
    const time = nowMs();
    const opening = event.startOf(sequence) - (sequence === 1 ? firstAnswerEarly : 0);
    // Question 2 is open from 33 to 46 seconds after the event's start, which includes the 3
    // seconds of showing the answer.
    const isOpen = time >= opening && time < event.startOf(sequence + 1);
    const question = event.questions[sequence - 1];
    // Who asks again may not have seen the verdict.
    if (!question || (!isOpen && !play.verdicts[sequence])) {
      return failure(context, 1010, "这道题已经结束了");
    }
    // A missing choice becomes NaN, which equals no answer and counts as wrong.
    const { isPass, isRevival, redPacket } = takeAnswer(play, sequence, Number(choice));
    // An amount of 0 is a packet without money; undefined means no packet, as for those who pass
    // or were out before.
    const packet =
      redPacket === 0
        ? { type: 3, amount: 0, empty_red_packet_text: "这次木有拆到钱" }
        : { type: 9, amount: redPacket };
    return success(context, {
      answer: question.answer,
      is_pass: isPass,
      is_revival: isRevival,
      red_packets: redPacket === undefined ? null : [packet],
    });
  },
  "GET /qz_word/v1/event/:id/question/:sequence/statistics": (context) => {
    const event = eventOf(context);
    const sequence = sequenceOf(context);
    const question = event.questions[sequence - 1];
    const time = nowMs();
    if (!question || time < event.endOf(sequence) - statisticsEarly) {
      return failure(context, 1011, "答案还没有揭晓");
    }
    // Here the time runs to the next question, or to the closing time after the last one.
    return success(context, {
      ...heroStatisticsOf(event, sequence),
      answer: question.answer,
      remain_time: event.startOf(sequence + 1) - time,
    });
  },
  "GET /qz_word/v1/event/:id/online": (context) =>
    success(context, { online_cnt: onlineAt(eventOf(context), nowMs()) + 1 }),
  "GET /qz_word/v1/event/:id/reward": (context) => {
    const event = eventOf(context);
    // Until closing, heroes can still drop out and change the share.
    if (!(nowMs() >= event.closingTime)) return failure(context, 5088, "奖金还在计算");
    payHeroPrizes(learnerOf(context));
    // This is the share of one hero, told also to those who did not pass and were paid nothing.
    return success(context, { reward: prizeOf(event) });
  },
  "GET /qz_word/v1/event_warm_up": (context) =>
    success(context, nextHeroWarmUp(new HeroEvent(HeroEvent.at(nowMs()).id - 1))),
  "GET /qz_word/v1/text_info": (context) =>
    success(context, {
      push_notice: { title: "开启通知，开场不迟到", content: "每场「vuva」开始前提醒你" },
    }),
  "GET /qz_word/v1/card_info": (context) =>
    success(context, { revival_card_info: lookAtHeroCards(learnerOf(context)) }),
}).get("/share/hero", (context) => context.html(drawHeroRank()));
