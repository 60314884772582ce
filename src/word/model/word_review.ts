/*
 * Reads the review parts of the service's replies into objects with defaults, so that callers need
 * not check for missing fields. StudyReview can also be written back to JSON. WrongWordsReview
 * gathers one round of the mistakes review and uses mapOf to build a history and the basics for
 * each word, both keyed by the word.
 */
import type { MistakesRound, WordBasics, WrongTimes } from "@/channels/service/word_lists";
import type { PlanReview } from "@/channels/service/words";
import { asBool, asInt, asList, asText, isMap, type JsonMap } from "@/toolkit/json";

/** The review state of a word plan. */
export class StudyReview {
  reviewCnt = 0;
  curRoundCnt = 0;
  inReview = false;

  static fromJson(this: void, json: unknown): StudyReview {
    const review = new StudyReview();
    if (!isMap<PlanReview>(json)) return review;
    review.reviewCnt = asInt(json.review_cnt) ?? 0;
    review.curRoundCnt = asInt(json.cur_round_cnt) ?? 0;
    review.inReview = asBool(json.in_review) ?? false;
    return review;
  }

  toJson(): JsonMap {
    return {
      review_cnt: this.reviewCnt,
      cur_round_cnt: this.curRoundCnt,
      in_review: this.inReview,
    };
  }
}

/** How often the learner went wrong on a word. */
class WordHistory {
  /**
   * Undefined, not 0, when the service gave no number, so unknown stays apart from never.
   */
  totalWrongTimes: number | undefined;
  incorrectTimes: number | undefined;
  unknownTimes: number | undefined;

  static fromJson(this: void, json: unknown): WordHistory {
    const history = new WordHistory();
    if (!isMap<WrongTimes>(json)) return history;
    history.totalWrongTimes = asInt(json.total_wrong_times);
    history.incorrectTimes = asInt(json.incorrect_times);
    history.unknownTimes = asInt(json.unknown_times);
    return history;
  }
}

class WordBasicInfo {
  vocabulary: string | undefined;
  basicExplains: string[] = [];

  static fromJson(this: void, json: unknown): WordBasicInfo {
    const info = new WordBasicInfo();
    if (!isMap<WordBasics>(json)) return info;
    info.vocabulary = asText(json.Vocabulary);
    info.basicExplains = asList(json.BasicExplains, asText) ?? [];
    return info;
  }

  get explainInOneLine(): string {
    return this.basicExplains.join(" ");
  }
}

/** The result of one round of the mistakes review. */
export class WrongWordsReview {
  hasFinishRound = false;
  totalCnt = 0;
  incorrectWords: string[] = [];
  correctWords: string[] = [];
  wordsInfo = new Map<string, WordHistory>();
  basicMap = new Map<string, WordBasicInfo>();

  /**
   * `this: void` on these readers lets them be passed as plain functions, as to mapOf below.
   */
  static fromJson(this: void, json: unknown): WrongWordsReview {
    const review = new WrongWordsReview();
    if (!isMap<MistakesRound>(json)) return review;
    review.hasFinishRound = asBool(json.has_finish_round) ?? false;
    review.totalCnt = asInt(json.total_cnt) ?? 0;
    review.incorrectWords = asList(json.incorrect_words, asText) ?? [];
    review.correctWords = asList(json.correct_words, asText) ?? [];
    review.wordsInfo = mapOf(json.words_info, WordHistory.fromJson);
    // BasicMap keeps the service's own spelling, as do the keys inside its entries.
    review.basicMap = mapOf(json.BasicMap, WordBasicInfo.fromJson);
    return review;
  }
}

/**
 * Anything but a map gives an empty Map. Inside a map no key is dropped: { sun: null } still
 * yields an entry for "sun", holding the blank object that the builder returns for unreadable
 * input.
 */
function mapOf<T>(json: unknown, build: (json: unknown) => T): Map<string, T> {
  if (!isMap(json)) return new Map();
  return new Map(Object.entries(json).map(([key, value]) => [key, build(value)]));
}
