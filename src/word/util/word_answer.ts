import { Timer } from "@/toolkit/timer";
import type { WordItem } from "@/word/model/word_card";
import type { WordOption } from "@/word/model/word_card_option";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { needShowPlanFinishPage, openPlanFinishPage } from "@/word/util/word_answer_plan";
import { countRate } from "@/word/util/word_answer_rate";
import {
  LearnType,
  type PostedAnswer,
  type WordAnswerServices,
  type WordFeed,
} from "@/word/util/word_answer_types";

export const choices = { unknown: 98, known: 99, watched: 100 };
const dailyWordPackage = 99999;
const dailyWordBook = "今日单词";
export const scenes = { [LearnType.learning]: 1, [LearnType.review]: 0, [LearnType.mistakes]: 2 };

/** The counts of an overtaken reply are those from before a later answer. */
type OnReply = (reply: WordChoiceResponse, isOvertaken: boolean) => void;

let lastAnswer = 0;
/** The latest answer of each feed whose reply, or its loss, is known. */
const heardOf = new WeakMap<WordFeed, number>();
/** The latest answer of each feed that was right. */
const rightAnswers = new WeakMap<WordFeed, number>();

/** What the learner does on a word card of a feed, and what the service's reply changes. */
export class WordAnswer {
  /** How many replies have changed the counts of a book; earlier records may not know the last. */
  static replies = 0;

  constructor(
    private readonly card: WordItem,
    private readonly feed: WordFeed,
    private readonly services: WordAnswerServices,
  ) {}

  /** `callback` learns whether a finish page follows, and whether it is the plan's. */
  select(option: WordOption, callback: (finished: boolean, planFinished: boolean) => void): void {
    const { card, feed } = this;
    card.selectedOption = option;
    feed.greatCounter?.updateGreatCount(card.answerRight);
    const isWrong = !card.answerRight;
    this.post(option.index, (reply, isOvertaken) => {
      const planFinished = this.updatePanel(reply, isOvertaken);
      if (card.answerRight && !card.watchedVideo) feed.removeSameWordFromPreloadData(card);
      // A late reply finds the card ready for another try, or already answered anew.
      if (card.selectedOption === option) {
        for (const each of card.options) {
          each.selectCount = reply.options?.[each.index] ?? each.selectCount;
        }
        countRate(card.options, option.index);
      }
      callback(!!reply.wrongWordsReview?.hasFinishRound || planFinished, planFinished);
      card.choiceResponse.options = reply.options;
    });
    if (isWrong) card.watchedVideo = true;
  }

  markAsIKnowOrNot(known: boolean, callback?: () => void): void {
    const { card, feed, services } = this;
    card.iKnow = known;
    card.learned = known;
    card.countedToday = known;
    let isCounted = false;
    this.post(known ? choices.known : choices.unknown, (reply, isOvertaken) => {
      this.updatePanel(reply, isOvertaken);
      if (card.iKnow === known) {
        feed.syncIKnowState(card, known);
        services.wordTab?.syncIKnowState(card, known);
      }
      callback?.();
      // A late reply comes after the one made up here.
      if (isCounted) return;
      isCounted = true;
      const { learningRecord } = feed;
      learningRecord.hasKnownCnt = (learningRecord.hasKnownCnt ?? 0) + (known ? 1 : -1);
    });
  }

  watchVideo({ isAuto = false } = {}): void {
    const { card } = this;
    if (isAuto && card.autoWatchedVideo) return;
    if (isAuto) card.autoWatchedVideo = true;
    else card.watchedVideo = true;
    this.post(choices.watched, (...reply) => this.updatePanel(...reply));
  }

  private get isForeignDailyWord(): boolean {
    const { learnType, tag } = this.feed;
    return learnType === LearnType.learning && !!this.card.dailyWord && tag !== dailyWordBook;
  }

  /** The feed whose count bar tells of the answer. */
  private get countingFeed(): WordFeed | undefined {
    if (!this.isForeignDailyWord) return this.feed;
    return this.services.wordTab?.getWordManagerByBook(dailyWordBook);
  }

  /** Notes that the service has replied, and tells whether it did so to a later answer before. */
  private noteReply(answer: number): boolean {
    const feed = this.countingFeed;
    const latest = (feed && heardOf.get(feed)) ?? 0;
    if (feed) heardOf.set(feed, Math.max(latest, answer));
    return answer < latest;
  }

  /** Whether the plan's finish page opens. */
  private updatePanel(reply: WordChoiceResponse, isOvertaken: boolean): boolean {
    const { feed, services } = this;
    const { newReview, wrongWordsReview } = reply;
    // Asked first: the learning record is about to take over that the book is finished.
    const planFinished = needShowPlanFinishPage(feed, reply);
    if (newReview?.hasFinishRound) feed.plan.endReviewRound(reply);
    if (this.isForeignDailyWord) {
      const counts = { count1: reply.todayLearnCnt, count2: reply.toReviewCnt };
      if (!isOvertaken) this.countingFeed?.wordCounter.updateCount(counts);
      return false;
    }
    if (feed.learnType === LearnType.learning) {
      if (!isOvertaken) this.updateLearning(reply);
    } else if (feed.learnType === LearnType.review) {
      const { hasReviewCnt: count1, perRoundCnt: count2 } = newReview ?? {};
      if (newReview && !isOvertaken) feed.wordCounter.updateCount({ count1, count2 });
    } else if (wrongWordsReview) {
      this.takeWrongTimes(reply);
      feed.updateCurrentPage();
    }
    if (planFinished) openPlanFinishPage(feed, reply, services);
    return planFinished;
  }

  private updateLearning(reply: WordChoiceResponse): void {
    const { card, feed, services } = this;
    const { learningRecord } = feed;
    const { studyReview } = reply;
    WordAnswer.replies++;
    learningRecord.syncFromWordChoiceResponse(reply);
    const counts = () =>
      learningRecord.studyReview.inReview
        ? { count1: studyReview?.reviewCnt, count2: studyReview?.curRoundCnt }
        : { count1: reply.todayLearnCnt, count2: learningRecord.dailyCount || reply.toReviewCnt };
    if (studyReview && studyReview.inReview === learningRecord.studyReview.inReview) {
      learningRecord.studyReview = studyReview;
    } else if (studyReview) {
      // The learner sees the old phase come to its end first.
      Timer.once(500, () => {
        learningRecord.studyReview = studyReview;
        feed.wordCounter.updateCount(counts());
        services.wordTab?.refresh();
      });
    }
    const { count1, count2 } = counts();
    if (count1 === feed.wordCounter.count1 + 1) card.countedToday = true;
    feed.wordCounter.updateCount({ count1, count2 });
  }

  /** The caller hears within 400 ms, and once more when the service answers later. */
  private post(choice: number, callback: OnReply): void {
    const answer = ++lastAnswer;
    const isRight = choice === choices.known || choice === this.card.answer?.index;
    if (isRight) rightAnswers.set(this.feed, answer);
    const timer = Timer.once(400, () => callback(this.fallbackReply(choice), false));
    const handle = (reply: WordChoiceResponse, isOvertaken: boolean) => {
      timer.cancel();
      callback(reply, isOvertaken);
      const isWordDone = (rightAnswers.get(this.feed) ?? 0) > answer;
      this.applyReply(reply, isOvertaken && isWordDone);
    };
    this.services.postWordAnswer({
      ...this.answerOf(choice),
      onReply: (reply) => {
        // Also for those that were lost: the phone has counted them by now.
        const isOvertaken = this.noteReply(answer);
        if (typeof reply !== "string") return handle(reply, isOvertaken);
        handle(reply === "lost" ? this.countedReply(choice) : this.fallbackReply(choice), false);
      },
    });
  }

  private answerOf(choice: number): PostedAnswer {
    const { card, feed, services } = this;
    return {
      choice,
      bookId: card.dailyWord ? dailyWordPackage : services.getTagId(feed.tag),
      word: card.dailyWord ? card.dailyWord.id : card.vocabulary,
      gid: card.gid,
      learnType: card.review,
      exerciseType: card.exerciseType,
      scene: scenes[feed.learnType],
      manualExercise: card.selectedQuestionType === 0 ? 0 : 1,
      watchedVideo: card.watchedVideo,
      autoWatchVideo: choice === choices.watched && !card.watchedVideo,
    };
  }

  private applyReply(reply: WordChoiceResponse, isPassed: boolean): void {
    const { card, feed } = this;
    const { nextWords, wrongWordsReview } = reply;
    // Who has done another word since, and has the next one before her, ends the review of these.
    if (nextWords && !isPassed) {
      feed.removePreloadWords();
      feed.addDataAndPreload(nextWords);
      feed.onUiUpdate(false);
    }
    this.takeWrongTimes(reply);
    if (wrongWordsReview?.hasFinishRound) feed.plan.showMistakesFinishPage(wrongWordsReview);
    if (!card.answerRight || card.showVideo) this.showMistakesButton();
  }

  private takeWrongTimes({ wrongWordsReview }: WordChoiceResponse): void {
    const { card } = this;
    const history = wrongWordsReview?.wordsInfo.get(card.vocabulary ?? "");
    card.incorrectTimes = history?.incorrectTimes ?? card.incorrectTimes;
    card.unknownTimes = history?.unknownTimes ?? card.unknownTimes;
  }

  private showMistakesButton(): void {
    const { feed, services } = this;
    const tabButton = services.wordTab?.mistakesButton;
    if (feed.learnType === LearnType.learning) tabButton?.showMistakesButton();
    if (feed.learnType !== LearnType.review) return;
    feed.mistakesButton?.showMistakesButton();
    tabButton?.showMistakesButton({ animationEnable: false });
  }

  private fallbackReply(choice: number): WordChoiceResponse {
    const { card, feed } = this;
    const reply = card.choiceResponse;
    if (choice < 4) {
      reply.options ??= card.options.map(() => 20 + Math.floor(Math.random() * 100));
    }
    reply.studyReview = feed.learningRecord.studyReview;
    return reply;
  }

  /** The service will hear of the answer later; the day's count does not wait for that. */
  private countedReply(choice: number): WordChoiceResponse {
    const { card, countingFeed } = this;
    const reply = this.fallbackReply(choice);
    if (choice !== card.answer?.index || card.countedToday) return reply;
    return { ...reply, todayLearnCnt: countingFeed && countingFeed.wordCounter.count1 + 1 };
  }
}

/** Readies the card for another try, unless the answer was right. */
export function resetAfterAnswer(card: WordItem): void {
  card.answering = false;
  if (card.answerRight) {
    card.learned = true;
    return;
  }
  card.lastSelectedOption = card.selectedOption;
  card.selectedOption = undefined;
  for (const option of card.options) option.rate = undefined;
}
