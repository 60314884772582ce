import type { PlanFinishData } from "@/word/model/plan_finish_data";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import type { StudyReview, WrongWordsReview } from "@/word/model/word_review";

// What an answer on a word card asks of the feed, the word tab and the service around it.

export enum LearnType {
  learning,
  review,
  mistakes,
}

export interface MistakesButton {
  showMistakesButton(options?: { animationEnable?: boolean }): void;
}

export interface WordFeed {
  readonly learnType: LearnType;
  readonly tag: string;
  readonly bookId: number;
  readonly learningRecord: {
    dailyCount?: number | undefined;
    pushTime?: string | undefined;
    hasFinishAll?: boolean | undefined;
    hasKnownCnt?: number | undefined;
    studyReview: StudyReview;
    syncFromWordChoiceResponse(reply: WordChoiceResponse): void;
  };
  readonly wordCounter: {
    readonly count1: number;
    /** A count that is absent stays as it is. */
    updateCount(counts: { count1?: number | undefined; count2?: number | undefined }): void;
  };
  readonly plan: {
    showFinishPage(data: PlanFinishData): void;
    removeFinishPage(): void;
    showMistakesFinishPage(review: WrongWordsReview): void;
    endReviewRound(reply: WordChoiceResponse): void;
  };
  /** Absent while it is not on screen. */
  readonly greatCounter?: { updateGreatCount(right: boolean): void } | undefined;
  readonly mistakesButton?: MistakesButton | undefined;
  removeSameWordFromPreloadData(card: WordItem): void;
  removePreloadWords(): void;
  addDataAndPreload(feeds: VideoFeed[]): void;
  onUiUpdate(reset: boolean): void;
  updateCurrentPage(): void;
  syncIKnowState(card: WordItem, known: boolean): void;
}

export interface WordTab {
  source: string | undefined;
  readonly mistakesButton?: MistakesButton | undefined;
  syncIKnowState(card: WordItem, known: boolean): void;
  getWordManagerByBook(book: string): WordFeed | undefined;
  gotoReviewPage(options: { enterFrom: string }): void;
  refresh(): void;
}

/** What the service is told of an answer. */
export interface PostedAnswer {
  choice: number;
  bookId: number;
  word: string | undefined;
  gid: string | undefined;
  learnType: number | undefined;
  exerciseType: number;
  scene: number;
  manualExercise: number;
  watchedVideo: boolean;
  autoWatchVideo: boolean;
}

export interface WordAnswerPost extends PostedAnswer {
  /** Hears the reply, or why there is none; after "lost" the reply may still come. */
  onReply: (reply: WordChoiceResponse | string) => void;
}

export interface WordAnswerServices {
  /** Absent while the word tab is not on screen. */
  readonly wordTab?: WordTab | undefined;
  postWordAnswer(answer: WordAnswerPost): void;
  getTagId(tag: string): number;
  saveTagLastGid(tag: string, gid: string): void;
  openWordBookPage(options: { enterFrom: string }): void;
}
