import type { FeedItem } from "@/channels/service/feed_item";
import type { Earnings } from "@/channels/service/red_packet";

/** How far the review of a book has come. It goes on in rounds of some words. */
export interface ReviewProgress {
  /** Words of this round that are done, and all of them. */
  has_review_cnt: number;
  per_round_cnt: number;
  /** Counts the rounds, from 1. */
  rounds_cnt: number;
  has_finish_round: boolean;
  /** Words that are done today, and in all. */
  today_review_cnt: number;
  total_review_cnt: number;
  /** On how many days she has reviewed. */
  total_review_days: number;
  has_learnt_cnt: number;
  /** The whole book is learnt and reviewed. */
  has_finish_all: boolean;
}

export interface WrongTimes {
  /** How often the learner has chosen a wrong option, and how often she did not know the word. */
  incorrect_times: number;
  unknown_times: number;
  /** Without use as yet. */
  total_wrong_times?: number;
}

export interface WordSound {
  Phonetic?: string;
  AudioId?: string;
}

export interface WordBasics {
  Vocabulary?: string;
  /** The first one with a phonetic text counts. */
  Pronounces?: WordSound[];
  /** Its meanings. */
  BasicExplains?: string[];
}

/** By the word: how often the learner went wrong on it, and what it means. */
interface MistakenWords {
  words_info: Record<string, WrongTimes>;
  BasicMap: Record<string, WordBasics>;
}

export interface MistakesRound extends MistakenWords {
  /** Then the rest says how each of its words went. */
  has_finish_round?: boolean;
  total_cnt?: number;
  correct_words?: string[];
  incorrect_words?: string[];
}

export interface QuestionKind {
  /** As in `CardQuestion`; 0 leaves it to each card. */
  type_value: number;
  type_name: string;
}

/** What a learner has learnt, reviews and gets wrong. */
export interface WordListsRoutes {
  "GET /qz_user/v1/word_list": {
    args: {
      /** 0 is learnt, 1 not yet, 2 mastered, 3 to be reviewed. */
      list_type: number;
      pkg_id: number;
      offset: number;
      count: number;
      /** 1: only the totals are wanted. */
      only_total: number;
    };
    data: {
      videos: FeedItem[];
      has_more?: boolean;
      /** For list 0: which words are mastered. */
      is_known?: Record<string, boolean>;
      has_learnt_total: number;
      unlearnt_total: number;
      to_review_total: number;
      has_known_total: number;
    };
  };
  /** The next words of a review, each once; the same ones for the same `x-request-id`. */
  "GET /qz_user/v1/review": {
    args: {
      pkg_id: number;
      page_size: number;
      /** 1: only the progress is wanted. */
      only_count: number;
      /** 1: the app has none of the round's words. */
      review_clear: number;
    };
    data: {
      videos: FeedItem[];
      /** 0 where nothing is to be reviewed. */
      count: number;
      has_more?: boolean;
      new_review: ReviewProgress;
      /** All of these words are mastered. */
      all_has_known?: boolean;
      scholarship?: Pick<Earnings, "total">;
      /** To choose from. */
      exercise_type_list?: QuestionKind[];
    };
  };
  /** The next words to put right, over and over; the same ones for the same `x-request-id`. */
  "GET /qz_user/v1/review_wrong_words": {
    args: {
      pkg_id: number;
      count: number;
      /** 1 begins a new round, with `word` if there is one. */
      is_first: number;
      word?: string;
    };
    data: { review_words: FeedItem[] } & Pick<MistakenWords, "words_info">;
  };
  "GET /qz_user/v1/wrong_words_list": {
    args: {
      pkg_id: number;
      /** 0 in an order that helps, 1 by the number of mistakes. */
      list_type: number;
      offset?: number;
      count: number;
      /** 1 for the first page. */
      is_first: number;
    };
    data: MistakenWords & {
      words: string[];
      /** How many these are. */
      count: number;
      has_more: boolean;
    };
  };
}
