import type { Word, WordBook } from "./content/word_book";
import { nowMs } from "./now";
import { Table } from "./store";

/** What a learner did on a word of a book. */
interface StudiedWord {
  /** "<learner>/<book>/<word>" */
  readonly id: string;
  /** In milliseconds since the epoch, as all moments here. */
  learntAt?: number;
  /** The learner needs no more of it. */
  isKnown?: boolean;
  wrongTimes?: number;
  /** How often the learner asked for the film, or said that she does not know the word. */
  unknownTimes?: number;
  mistakenAt?: number;
  reviewedAt?: number;
  /** How often the whole book had been reviewed before. */
  reviewWalk?: number;
}

interface StudyPlan {
  /** "<learner>/<book>" */
  readonly id: string;
  dailyCount: number;
  /** "19:00", or empty without a reminder. */
  pushTime: string;
  /** What was learnt before does not count for it. */
  since: number;
}

const studiedWords = new Table<StudiedWord>("studied_words", () => []);
const plans = new Table<StudyPlan>("word_plans", () => []);

export const choices = { right: 0, unknown: 98, known: 99, watched: 100 };

/** The start of a learner's day: four in the morning. */
export function dayOf(time: number): number {
  const day = new Date(time);
  day.setHours(day.getHours() - 4);
  return day.setHours(4, 0, 0, 0);
}

/** How far a learner has come in a book. */
export class WordProgress {
  readonly id: string;

  constructor(
    readonly learner: string,
    readonly book: WordBook,
  ) {
    this.id = `${learner}/${book.id}`;
  }

  get plan(): Readonly<StudyPlan> | undefined {
    return plans.get(this.id);
  }

  /** A plan that counts otherwise begins its day anew. */
  setPlan(dailyCount: number, pushTime: string): void {
    const { plan } = this;
    const since = plan?.dailyCount === dailyCount ? plan.since : nowMs();
    plans.put({ id: this.id, dailyCount, pushTime, since });
  }

  /** `isCheat`: the learner asked for the film by hand. */
  answer(word: string, choice: number, { isCheat = false } = {}): void {
    const studied = this.studied(word);
    const isWrong = choice > choices.right && choice < choices.unknown;
    // Who takes "已掌握" back has not gone wrong.
    const isUnknown =
      (choice === choices.unknown && !studied.isKnown) || (choice === choices.watched && isCheat);
    const changes: Partial<StudiedWord> = {};
    if (choice === choices.right || choice === choices.known) {
      changes.learntAt = studied.learntAt ?? nowMs();
    }
    if (choice === choices.known || choice === choices.unknown) {
      changes.isKnown = choice === choices.known;
    }
    if (isWrong) changes.wrongTimes = (studied.wrongTimes ?? 0) + 1;
    if (isUnknown) changes.unknownTimes = (studied.unknownTimes ?? 0) + 1;
    if (isWrong || isUnknown) changes.mistakenAt = nowMs();
    this.note(word, changes);
  }

  note(word: string, changes: Partial<StudiedWord>): void {
    studiedWords.put({ ...this.studied(word), ...changes });
  }

  studied(word: string): Readonly<StudiedWord> {
    const id = `${this.id}/${word}`;
    return studiedWords.get(id) ?? { id };
  }

  wordsWhere(test: (studied: Readonly<StudiedWord>) => boolean): Word[] {
    return this.book.words.filter(({ word }) => test(this.studied(word)));
  }

  /** The words that are still to be learnt. */
  get left(): Word[] {
    return this.wordsWhere(({ learntAt }) => learntAt === undefined);
  }

  get learnt(): Word[] {
    return this.wordsWhere(({ learntAt }) => learntAt !== undefined);
  }

  /** The words of the mistakes notebook, the last mistake first. */
  get mistaken(): Word[] {
    const time = ({ word }: Word) => this.studied(word).mistakenAt ?? 0;
    return this.wordsWhere(({ mistakenAt }) => mistakenAt !== undefined).sort(
      (a, b) => time(b) - time(a),
    );
  }

  get counts() {
    const all = this.book.words.map(({ word }) => this.studied(word));
    const days = all.flatMap(({ learntAt }) => learntAt ?? []);
    const today = dayOf(nowMs());
    const planned = Math.max(today, this.plan?.since ?? 0);
    const known = all.filter(({ isKnown }) => isKnown).length;
    return {
      total: all.length,
      learnt: days.length,
      today: days.filter((time) => time >= planned).length,
      known,
      toReview: all.filter(({ learntAt, isKnown }) => learntAt !== undefined && !isKnown).length,
      reviewedToday: all.filter(({ reviewedAt = 0 }) => reviewedAt >= today).length,
      days: new Set(days.map(dayOf)).size,
    };
  }
}
