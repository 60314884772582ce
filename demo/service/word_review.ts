import type { Word } from "./content/word_book";
import { nowMs } from "./now";
import { Table } from "./store";
import { choices, dayOf, type WordProgress } from "./word_progress";

/** How far a learner's review of a book has come. */
interface Review {
  /** "<learner>/<book>" */
  readonly id: string;
  /** How often the whole book has been reviewed. */
  walk: number;
  round: number;
  /** The words of the round; empty before the next one begins. */
  words: string[];
  /** The app has them. */
  isSent: boolean;
  days: number[];
}

const reviews = new Table<Review>("word_reviews", () => []);
const wordsPerRound = 10;

/** The review of a book, in rounds of a few words. */
export class WordReview {
  constructor(private readonly progress: WordProgress) {}

  /** The words that the app does not have yet; `isNew` when it has none. */
  take({ isNew }: { isNew: boolean }): Word[] {
    const review = this.begunRound;
    reviews.put({ ...review, isSent: true });
    if (review.isSent && !isNew) return [];
    return this.due.filter(({ word }) => review.words.includes(word));
  }

  /** Notes an answer, and tells what became of the round. */
  answer(word: string, choice: number) {
    const review = this.begunRound;
    if (choice !== choices.right && choice !== choices.known) return this.stateOf(review);
    const days = [...new Set([...review.days, dayOf(nowMs())])];
    reviews.put({ ...review, days });
    const wasDue = this.due.some((each) => each.word === word);
    this.progress.note(word, { reviewedAt: nowMs(), reviewWalk: review.walk });
    const state = this.stateOf(this.review);
    const isOver = wasDue && state.has_review_cnt === review.words.length;
    if (!isOver) return state;
    const isWalkOver = this.due.length === 0;
    reviews.put({
      ...this.review,
      walk: review.walk + Number(isWalkOver),
      round: review.round + 1,
      words: [],
      isSent: false,
    });
    const isWholeBook = isWalkOver && this.progress.left.length === 0;
    return { ...state, has_finish_round: true, has_finish_all: isWholeBook };
  }

  get state() {
    return this.stateOf(this.begunRound);
  }

  private stateOf({ round, words, days }: Review) {
    const { learnt, reviewedToday } = this.progress.counts;
    const due = this.due.map(({ word }) => word);
    return {
      has_review_cnt: words.filter((word) => !due.includes(word)).length,
      per_round_cnt: words.length || wordsPerRound,
      has_finish_round: false,
      rounds_cnt: round,
      has_learnt_cnt: learnt,
      total_review_days: days.length,
      today_review_cnt: reviewedToday,
      total_review_cnt: learnt - due.length,
      has_finish_all: false,
    };
  }

  private get review(): Review {
    const { id } = this.progress;
    const fresh = { id, walk: 0, round: 1, words: [], isSent: false, days: [] };
    return reviews.get(id) ?? fresh;
  }

  private get begunRound(): Review {
    const { review } = this;
    const due = this.due.map(({ word }) => word);
    if (review.words.some((word) => due.includes(word))) return review;
    return { ...review, words: due.slice(0, wordsPerRound), isSent: false };
  }

  /** What is not reviewed yet on this walk through the book. */
  private get due(): Word[] {
    const { walk } = this.review;
    return this.progress.wordsWhere(
      ({ learntAt, isKnown, reviewWalk }) =>
        learntAt !== undefined && !isKnown && reviewWalk !== walk,
    );
  }
}
