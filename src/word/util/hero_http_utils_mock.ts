/*
 * Simulates a whole live quiz in memory: a review of past questions, then twelve questions at a
 * fixed pace. Nothing moves it on but the service clock; `questions` works out from the time
 * passed where the event stands. `answer` records which questions were passed, and `questions`
 * reads that to tell whether the player is still in. `online` and `statistics` share the counts of
 * players, and `reward` divides the prize by the heroes left.
 */
import type { Question, Statistics } from "@/channels/service/hero";
import { serviceClock } from "@/common/util/service_clock";
import { wait } from "@/toolkit/timer";
import {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";
import type { HeroAnswer, HeroAnswerReply, HeroService } from "@/word/model/hero_service";

const reviewTime = 20_000;
const answerTime = 10_000;
const extraTime = 3000;
/**
 * Question n starts (n - 1) * 13 seconds into play: ten seconds to answer, three to see the
 * result.
 */
const questionTime = answerTime + extraTime;
const questionCount = 12;
/**
 * Counted from 0, so the right answer has to stand third in every draft.
 */
const rightOption = 2;

const drafts: [text: string, ...options: string[]][] = [
  ["圣诞老人🎅的英文是什么", "Christmas Man3", "Christmas Man2", "Christmas Man"],
  ["下列哪个是国产品牌", "APPLE", "SONY", "HUAWEI"],
  ["下列哪个单词不是形容词", "angry", "hungry", "strawberry"],
];

/** From 0 up to `bound`, which is left out. */
const randomInt = (bound: number) => Math.floor(Math.random() * Math.max(Math.trunc(bound), 1));

/**
 * Ids count from 0 and sequences from 1; `passed` and `answer` go by the sequence.
 */
function draftQuestion(id: number): Question {
  const [text = "", ...options] = drafts[randomInt(drafts.length)] ?? [];
  return { id, text, options, event_id: 65, duration: answerTime, sequence: id + 1 };
}

/** How a thousand players fared in past events. */
const past = { heroes: 1000, fails: 0 };

/**
 * `past` outlives the call, so each question has fewer heroes than the one before or as many, and
 * a later event goes on from there. Heroes and fails always add up to 1000.
 */
function draftStatistics(): Statistics {
  const lost = randomInt(past.heroes / 2);
  past.heroes -= lost;
  past.fails += lost;
  return {
    options: [randomInt(1000), randomInt(1000), randomInt(1000)],
    revival_cnt: randomInt(100),
    user_count: { online_cnt: 1000, hero_cnt: past.heroes, fail_cnt: past.fails },
  };
}

/** A live quiz in which one player takes part, at any time and without the service. */
export class MockHeroEvent implements HeroService {
  private readonly startTime = serviceClock.now() + 200;
  /**
   * Drawn once, so that repeated requests show the same questions.
   */
  private readonly questionList = Array.from({ length: questionCount }, (_, id) =>
    draftQuestion(id),
  );
  private readonly reviewed = Array.from({ length: 5 }, (_, id) => ({
    ...draftQuestion(id),
    answer: rightOption,
  }));
  private readonly reviewStatistics = this.reviewed.map(draftStatistics);
  /**
   * From 0 to 4. With 0 there is no revival at all; otherwise `isRevivalUsed` limits it to one,
   * and the count itself never falls.
   */
  private readonly cardCount = randomInt(5);
  private readonly passed = new Set<number>();
  private onlineCount = 100 + randomInt(200);
  private heroes = this.onlineCount;
  private fails = 0;
  private isRevivalUsed = false;
  private hasComforted = false;

  /** Since the first question started. */
  private get playTime(): number {
    // Negative during the review, whose remaining time is thus `-playTime`.
    return serviceClock.now() - this.startTime - reviewTime;
  }

  async questions(): Promise<HeroQuestions> {
    await wait(300);
    // Read once after the wait, so that all fields below belong to the same moment.
    const { playTime } = this;
    const index = Math.floor(playTime / questionTime);
    const isRunning = playTime > 0;
    // During the review the index is negative, and without the lower bound `slice` would count
    // from the end of the list.
    const earlier = this.questionList.slice(0, Math.max(index, 0));
    // At a play time of 31000 the index is 2, so question 3 is on and 3 * 13000 - 3000 - 31000 =
    // 5000 ms remain to answer. In the last three seconds of a question this falls below zero.
    // From index 12 on the list is empty, which marks the end.
    return HeroQuestions.fromJson({
      timestamp: serviceClock.now(),
      extra_time: extraTime,
      cur_sequence: isRunning ? index + 1 : 0,
      remain_time: isRunning ? (index + 1) * questionTime - extraTime - playTime : null,
      answer_info: {
        is_pre_answered: true,
        is_pre_passed: isRunning && earlier.every((_, place) => this.passed.has(place + 1)),
      },
      user_count: { online_cnt: this.onlineCount, hero_cnt: this.heroes, fail_cnt: this.fails },
      questions: index < questionCount ? this.questionList : [],
      history_wrong_questions: {
        total_display_time: -playTime,
        per_question_time: 4000,
        questions: this.reviewed,
        question_statis: { ...this.reviewStatistics },
      },
    });
  }

  async answer({ sequence, choice, questionsLeft }: HeroAnswer): Promise<HeroAnswerReply> {
    await wait(200);
    const isRight = choice === rightOption;
    // A card is spent only on a wrong answer, and the question then counts as passed like a right
    // one.
    const isRevival = !isRight && this.cardCount > 0 && !this.isRevivalUsed;
    const isPass = isRight || isRevival;
    if (isPass) this.passed.add(sequence);
    if (isRevival) this.isRevivalUsed = true;
    // Only the first failure brings a red packet, of 10 to 109.
    const isComforted = !isPass && !this.hasComforted;
    if (isComforted) this.hasComforted = true;
    const packets = isComforted ? [{ amount: 10 + randomInt(100), type: 2 }] : null;
    const verdict = HeroAnswerResponse.fromJson(
      { is_pass: isPass, is_revival: isRevival, red_packets: packets, answer: rightOption },
      { questionsLeft, nextEventStartTime: undefined },
    );
    return { verdict, isFinal: true };
  }

  async statistics({ sequence }: { sequence: number }): Promise<HeroAnswerStatistics> {
    await wait(200);
    this.onlineCount += randomInt(10);
    // Both counts are drawn before either is taken off, each below a third of the heroes. Of 300
    // at most 99 go twice, so 102 or more stay. Every call takes off more, even for the same
    // question.
    const wrong = [randomInt(this.heroes / 3), randomInt(this.heroes / 3)];
    for (const count of wrong) {
      this.heroes -= count;
      this.fails += count;
    }
    // The revived remain heroes but are left out of the votes for the right option.
    const revivals = randomInt(this.heroes / 3);
    return HeroAnswerStatistics.fromJson({
      options: [...wrong, this.heroes - revivals],
      revival_cnt: revivals,
      user_count: { online_cnt: this.onlineCount, hero_cnt: this.heroes, fail_cnt: this.fails },
      answer: rightOption,
      remain_time: questionTime * sequence - this.playTime,
    });
  }

  /** 0 once the first answer is known: from then on the statistics tell. */
  async online(): Promise<number> {
    await wait(200);
    this.onlineCount += randomInt(10);
    // Before this point all who are online count as heroes. Setting `heroes` any later would bring
    // back those whom `statistics` has taken off.
    if (this.playTime >= answerTime) return 0;
    this.heroes = this.onlineCount;
    return this.onlineCount;
  }

  async reward(): Promise<number> {
    await wait(200);
    // With 200 heroes each gets 250; the lower bound avoids dividing by zero.
    return Math.trunc(50_000 / Math.max(this.heroes, 1));
  }

  async cardInfo(): Promise<ResurrectionCardInfo> {
    await wait(200);
    return ResurrectionCardInfo.fromJson({
      invitation_code: "F3A9C07B2E1",
      card_count: this.cardCount,
      create_time: serviceClock.now(),
      increment_count: 0,
    });
  }
}
