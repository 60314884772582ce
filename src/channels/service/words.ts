import type { FeedEnvelope, FeedItem } from "@/channels/service/feed_item";
import type { Earnings } from "@/channels/service/red_packet";
import type { Id } from "@/channels/service/values";
import type { MistakesRound, ReviewProgress } from "@/channels/service/word_lists";

export interface WordBook {
  /** 9999 is the book that holds the words of all others. */
  id: number;
  /** Also that of its tab. */
  name: string;
  /** For reports. */
  eng?: string;
}

/** Now and then the latest words of a plan are asked for again, before it goes on. */
export interface PlanReview {
  in_review: boolean;
  /** Words that are done, and all of them. */
  review_cnt: number;
  cur_round_cnt: number;
}

/** A learner's progress in a book. */
export interface BookRecord {
  pkg_id: number;
  pkg_title: string;
  full_name: string;
  category: string;
  cover_image: string;
  total_cnt: number;
  has_learnt_cnt: number;
  has_known_cnt: number;
  to_review_cnt: number;
  today_learnt_cnt: number;
  today_review_cnt: number;
  /** On how many days she has learnt. */
  total_days: number;
  has_finish_all: boolean;
  /** New words a day; 0 without a plan: then the app makes one. */
  daily_count: number;
  /** Of the reminder: "19:00", or empty. */
  push_time: string;
  has_finish_plan: boolean;
  /** How often she has met today's plan. */
  finish_rounds: number;
  study_review?: PlanReview;
}

interface WordAnswer {
  /** 99999 for the word of a day. */
  pkg_id: number;
  /** The word, or the `id` of the word of a day. */
  word?: string;
  /** The id of the feed's item. */
  gid?: Id;
  /**
   * The place of an option in the service's list, so 0 is right but for the word of a day. Or 99 for a
   * word that she has mastered, 98 for one that she does not know, or no more; 100 for a film that she
   * has watched.
   */
  choice: number;
  /** The card's `review`. */
  learn_type: number;
  /** Where it is asked for: 0 in a review, 1 among new words, 2 in the review of mistakes. */
  scene: number;
  exercise_type: number;
  /** 1: she has chosen that type. */
  manual_exercise: number;
  /** 1: she has asked for the film, or has gone wrong on this card before. */
  cheat: number;
  /** 1: the film has come by itself. */
  video_mode: number;
}

/** Where a learner is after an answer. The app counts by itself what is missing. */
interface WordOutcome {
  /** How many learners have chosen each option. */
  options: number[];
  today_learn_cnt?: number;
  has_learnt_cnt?: number;
  total_words_cnt?: number;
  to_review_cnt?: number;
  /** Today. */
  has_review_cnt?: number;
  total_days?: number;
  finish_rounds?: number;
  /** Only with the answer that finishes today's plan, and the one that finishes the book. */
  has_finish_plan?: boolean;
  has_finish_all?: boolean;
  study_review?: PlanReview;
  /** Come next, in place of what the app has loaded. */
  next_words?: FeedItem[];
  /** In a review. */
  new_review?: ReviewProgress;
  /** In the review of mistakes. */
  wrong_words_review?: MistakesRound;
  /** For a day's work. */
  scholarship2?: Earnings;
}

/** Word books: their words, the learner's answers and plans. */
export interface WordsRoutes {
  "GET /qz_course/v1/word_pack": { data: { packs: WordBook[] } };
  /** The words of a book that are still to be learnt, and at last those before `offset`. */
  "GET /api/feed/mirelo_word/v1/": {
    args: {
      category: "mirelo_word";
      /** That of the last card, or its `gid`; "0" for who begins, "1" after a plan that was met. */
      offset: string;
      count: number;
      /** JSON. The book's id. */
      client_extra_params: { pack_id: string };
    };
    data: FeedItem[];
    beside: FeedEnvelope;
  };
  /** The same answer may come again, with the same `x-request-id`. */
  "POST /qz_user/v1/word_choice": { args: WordAnswer; data: WordOutcome };
  /** The film does not fit the word. */
  "POST /qz_user/v1/unmatch_word_video": {
    args: {
      /** The book's id. */
      package: number;
      gid?: Id;
      word?: string;
    };
  };
  /** The word of a day that a notification has brought, by the id that was asked for. */
  "GET /qz_course/v1/stream_video": {
    args: { gids: Id };
    data: Partial<Record<string, FeedItem>>;
  };
  "GET /qz_user/v1/learn_record": {
    args: {
      /** 0 is one book, 1 all of them. */
      get_type: number;
      pkg_id: number;
      /** 1 for what is needed: today's new words, today's review, the plan. */
      today_learn: number;
      today_review: number;
      need_plan: number;
    };
    data: {
      records: BookRecord[];
      /** In their order. */
      categories?: string[];
      /** In any book. */
      if_has_wrong_words?: boolean;
    };
  };
  /** What a plan may be. */
  "GET /qz_user/v1/default_count": {
    args: { pkg_id: number };
    data: {
      /** The words of the book. */
      total_cnt: number;
      /** New words a day to choose from, and the one to begin with. */
      count_list: number[];
      default_cnt: number;
      /** "19:00" */
      default_push_time?: string;
    };
  };
  "POST /qz_user/v1/update_plan": {
    args: {
      pkg_id: number;
      daily_count: number;
      /** "19:00:00", or empty. */
      push_time: string;
      /** 2: nothing reminds her; else 1. */
      disable_push: number;
    };
  };
  /** What offers a reminder in the phone's calendar. */
  "GET /qz_course/v1/plan_calender_config": { data: { text: string } };
  /** 1 while today's red packet is still to be earned, for new words and for the review. */
  "GET /qz_pay/v1/study_plan_red_packet": {
    data: { has_learn_red_packet: number; has_review_red_packet: number };
  };
}
