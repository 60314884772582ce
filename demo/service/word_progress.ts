import { nowMs } from "./now";
import { Table } from "./store";
import type { Word, WordBook } from "./word_books";

/** What a learner did on a word of a book. */
interface StudiedWord {
  /** "<learner>/<book>/<word>" */
  readonly id: string;
  /** In milliseconds since the epoch, as all moments here. */
  learntAt?: number;
  /** The learner needs no more of it. */
  isKnown?: boolean;
  wrongTimes?: number;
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
function dayOf(time: number): number {
  const day = new Date(time);
  day.setHours(day.getHours() - 4);
  return day.setHours(4, 0, 0, 0);
}

/** How far a learner has come in a book. */
export class WordProgress {
  private readonly id: string;

  constructor(
    learner: string,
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

  answer(word: string, choice: number): void {
    const id = `${this.id}/${word}`;
    const studied = { id, ...studiedWords.get(id) };
    if (choice === choices.right || choice === choices.known) studied.learntAt ??= nowMs();
    if (choice === choices.known || choice === choices.unknown) {
      studied.isKnown = choice === choices.known;
    }
    if (choice > choices.right && choice < choices.unknown) {
      studied.wrongTimes = (studied.wrongTimes ?? 0) + 1;
    }
    studiedWords.put(studied);
  }

  /** The words that are still to be learnt. */
  get left(): Word[] {
    return this.book.words.filter((word) => this.studied(word)?.learntAt === undefined);
  }

  get counts() {
    const all = this.book.words.flatMap((word) => this.studied(word) ?? []);
    const days = all.flatMap(({ learntAt }) => learntAt ?? []);
    const today = Math.max(dayOf(nowMs()), this.plan?.since ?? 0);
    const known = all.filter(({ isKnown }) => isKnown).length;
    return {
      total: this.book.words.length,
      learnt: days.length,
      today: days.filter((time) => time >= today).length,
      known,
      toReview: days.length - known,
      wrong: all.filter(({ wrongTimes = 0 }) => wrongTimes > 0).length,
      days: new Set(days.map(dayOf)).size,
    };
  }

  private studied({ word }: Word): Readonly<StudiedWord> | undefined {
    return studiedWords.get(`${this.id}/${word}`);
  }
}
