import { VideoFeed } from "@/word/model/video_feed";
import type { WrongWordsReview } from "@/word/model/word_review";

/** The page that ends a round of the mistakes review, as an item of its feed. */
export class MistakesReviewFinishData extends VideoFeed {
  constructor(readonly wrongWordsReview: WrongWordsReview) {
    super();
  }
}
