/*
 * Keeps the learner's progress in a word book as plain mutable fields, read leniently from JSON
 * whose missing counts become 0. A record is built by fromJson, updated in place by
 * syncFromWordChoiceResponse after an answer, and can be written with toJson in the same key
 * names, so fromJson also reads stored copies. The review counters of NewReview are read in the
 * same way but have no written form here, and their starting values describe a first round.
 */
import type { ReviewProgress } from "@/channels/service/word_lists";
import type { BookRecord } from "@/channels/service/words";
import { timeOfDay } from "@/common/util/date_text";
import { asBool, asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { StudyReview } from "@/word/model/word_review";

/** The learner's progress in a word book, and the plan for it; a new one stands for no book yet. */
export class WordLearningRecord {
  /**
   * 0 on a new record, but undefined when the JSON has no readable pkg_id.
   */
  id: number | undefined = 0;
  /** Also the name of the book's tab. */
  pkgTitle: string | undefined = "";
  fullName: string | undefined = "";
  totalCnt = 0;
  hasLearntCnt = 0;
  toReviewCnt = 0;
  todayLearntCnt = 0;
  todayReviewCnt = 0;
  hasKnownCnt = 0;
  coverImage: string | undefined = "";
  category: string | undefined = "";
  /** New words a day; 0 without a plan. */
  dailyCount = 0;
  /** The service has said so. What it leaves out, and what was stored, says nothing. */
  lacksPlan = false;
  totalDays = 0;
  /** "19:00" */
  pushTime: string | undefined = "";
  hasFinishPlan = false;
  hasFinishAll = false;
  /** How often the plan was met today. */
  finishRounds = 0;
  studyReview = new StudyReview();

  /**
   * Anything but a map gives the same record as the constructor. In a map, missing texts become
   * undefined instead of the constructor's empty strings.
   */
  static fromJson(this: void, json: unknown): WordLearningRecord {
    const record = new WordLearningRecord();
    if (!isMap<BookRecord>(json)) return record;
    record.id = asInt(json.pkg_id);
    record.pkgTitle = asText(json.pkg_title);
    record.fullName = asText(json.full_name);
    record.totalCnt = asInt(json.total_cnt) ?? 0;
    record.hasLearntCnt = asInt(json.has_learnt_cnt) ?? 0;
    record.toReviewCnt = asInt(json.to_review_cnt) ?? 0;
    record.todayLearntCnt = asInt(json.today_learnt_cnt) ?? 0;
    record.todayReviewCnt = asInt(json.today_review_cnt) ?? 0;
    record.hasKnownCnt = asInt(json.has_known_cnt) ?? 0;
    record.coverImage = asText(json.cover_image);
    record.category = asText(json.category);
    record.dailyCount = asInt(json.daily_count) ?? 0;
    // Tells an explicit 0 from a missing value, which dailyCount cannot: daily_count 0 gives true,
    // while null, a missing key or 20 gives false.
    record.lacksPlan = asInt(json.daily_count) === 0;
    record.totalDays = asInt(json.total_days) ?? 0;
    record.pushTime = timeOfDay(asText(json.push_time));
    record.hasFinishPlan = asBool(json.has_finish_plan) ?? false;
    record.hasFinishAll = asBool(json.has_finish_all) ?? false;
    record.finishRounds = asInt(json.finish_rounds) ?? 0;
    record.studyReview = StudyReview.fromJson(json.study_review);
    return record;
  }

  /**
   * A dailyCount of 0 is written as null, not 0. Otherwise reading the stored copy would set
   * lacksPlan, as though the service had just said that there is no plan. lacksPlan itself is not
   * stored.
   */
  toJson(): JsonMap {
    return {
      pkg_id: this.id ?? null,
      pkg_title: this.pkgTitle ?? null,
      full_name: this.fullName ?? null,
      total_cnt: this.totalCnt,
      has_learnt_cnt: this.hasLearntCnt,
      to_review_cnt: this.toReviewCnt,
      today_learnt_cnt: this.todayLearntCnt,
      today_review_cnt: this.todayReviewCnt,
      has_known_cnt: this.hasKnownCnt,
      cover_image: this.coverImage ?? null,
      category: this.category ?? null,
      daily_count: this.dailyCount || null,
      total_days: this.totalDays,
      push_time: this.pushTime ?? null,
      has_finish_plan: this.hasFinishPlan,
      has_finish_all: this.hasFinishAll,
      finish_rounds: this.finishRounds,
      study_review: this.studyReview.toJson(),
    };
  }

  /** As analytics know it. */
  get learnProgress(): string {
    // An empty book would divide by zero, hence the fixed "0" without decimals; 1 of 3 words gives
    // "0.3333".
    return this.totalCnt === 0 ? "0" : (this.hasLearntCnt / this.totalCnt).toFixed(4);
  }

  /**
   * Takes over the counters that the reply holds and leaves the others. `??` matters here: a 0 or
   * false in the reply is news and must replace the old value, as when hasFinishPlan goes from
   * true to false.
   */
  syncFromWordChoiceResponse(reply: WordChoiceResponse): void {
    this.todayLearntCnt = reply.todayLearnCnt ?? this.todayLearntCnt;
    this.toReviewCnt = reply.toReviewCnt ?? this.toReviewCnt;
    // The names differ: the reply's hasReviewCnt is the record's todayReviewCnt.
    this.todayReviewCnt = reply.hasReviewCnt ?? this.todayReviewCnt;
    this.hasFinishAll = reply.hasFinishAll ?? this.hasFinishAll;
    this.hasFinishPlan = reply.hasFinishPlan ?? this.hasFinishPlan;
    this.finishRounds = reply.finishRounds ?? this.finishRounds;
    this.totalDays = reply.totalDays ?? this.totalDays;
    this.hasLearntCnt = reply.hasLearntCnt ?? this.hasLearntCnt;
  }
}

/** How far the rounds of a book's review have come. */
export class NewReview {
  hasReviewCnt = 0;
  perRoundCnt = 10;
  hasFinishRound = false;
  roundsCnt = 1;
  hasLearntCnt = 0;
  totalReviewDays = 0;
  todayReviewCnt = 0;
  totalReviewCnt = 0;
  hasFinishAll = false;

  /**
   * Falls back to the same values as the fields above, so missing JSON and an empty map give equal
   * reviews.
   */
  static fromJson(this: void, json: unknown): NewReview {
    const review = new NewReview();
    if (!isMap<ReviewProgress>(json)) return review;
    review.hasReviewCnt = asInt(json.has_review_cnt) ?? 0;
    review.perRoundCnt = asInt(json.per_round_cnt) ?? 10;
    review.hasFinishRound = asBool(json.has_finish_round) ?? false;
    // `||` and not `??`, because rounds count from 1: a 0 becomes 1. perRoundCnt above keeps a 0
    // and falls back to 10 only when the value is missing.
    review.roundsCnt = asInt(json.rounds_cnt) || 1;
    review.hasLearntCnt = asInt(json.has_learnt_cnt) ?? 0;
    review.totalReviewDays = asInt(json.total_review_days) ?? 0;
    review.todayReviewCnt = asInt(json.today_review_cnt) ?? 0;
    review.totalReviewCnt = asInt(json.total_review_cnt) ?? 0;
    review.hasFinishAll = asBool(json.has_finish_all) ?? false;
    return review;
  }
}
