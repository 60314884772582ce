import type { PlanRedPacket } from "@/word/model/plan_red_packet";
import type { VideoFeed } from "@/word/model/video_feed";
import type { StudyReview, WrongWordsReview } from "@/word/model/word_review";

/** The counters of a book's review. */
interface ReviewCounters {
  hasReviewCnt?: number | undefined;
  perRoundCnt?: number | undefined;
  hasFinishRound?: boolean | undefined;
  roundsCnt?: number | undefined;
  hasLearntCnt?: number | undefined;
  totalReviewDays?: number | undefined;
  todayReviewCnt?: number | undefined;
  totalReviewCnt?: number | undefined;
  hasFinishAll?: boolean | undefined;
}

/** What the service says to an answer on a word card. */
export interface WordChoiceResponse {
  /** How many learners chose each option, by the option's index. */
  options?: number[] | undefined;
  todayLearnCnt?: number | undefined;
  toReviewCnt?: number | undefined;
  hasReviewCnt?: number | undefined;
  hasFinishAll?: boolean | undefined;
  hasFinishPlan?: boolean | undefined;
  finishRounds?: number | undefined;
  totalDays?: number | undefined;
  hasLearntCnt?: number | undefined;
  totalWordsCnt?: number | undefined;
  total?: number | undefined;
  items?: PlanRedPacket[] | undefined;
  studyReview?: StudyReview | undefined;
  newReview?: ReviewCounters | undefined;
  nextWords?: VideoFeed[] | undefined;
  wrongWordsReview?: WrongWordsReview | undefined;
}
