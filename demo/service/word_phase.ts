import type { Word } from "./content/word_book";
import { Table } from "./store";
import type { WordProgress } from "./word_progress";

/** The words of a day's plan that are asked again. */
interface Phase {
  /** "<learner>/<book>" */
  readonly id: string;
  words: string[];
  /** Those answered right. */
  done: string[];
  /** A new word was learnt meanwhile. */
  isPassed?: boolean;
}

const phases = new Table<Phase>("word_phases", () => []);
const wordsPerPhase = 5;

/** Between the new words of a plan the latest ones are reviewed. */
export class WordPhase {
  constructor(private readonly progress: WordProgress) {}

  get state() {
    return stateOf(phases.get(this.progress.id), true);
  }

  /** `isLearnt`: a new word. Answers the phase, and the words that come next in a new one. */
  answer(word: string, { isRight, isLearnt }: { isRight: boolean; isLearnt: boolean }) {
    const { id } = this.progress;
    const phase = phases.get(id);
    if (!phase) {
      const next = isLearnt && this.isDue ? this.latest : [];
      if (next.length > 0) phases.put({ id, words: next.map((each) => each.word), done: [] });
      return { state: this.state, next };
    }
    const isNewlyDone = isRight && phase.words.includes(word) && !phase.done.includes(word);
    const changed = isNewlyDone ? { ...phase, done: [...phase.done, word] } : phase;
    // One new word may have been on screen already. Who goes on has had enough of the old ones.
    const isLeft = isLearnt && phase.isPassed === true;
    const isOver = isLeft || changed.done.length === phase.words.length;
    if (isOver) phases.delete(id);
    else phases.put({ ...changed, isPassed: isLearnt || phase.isPassed });
    return { state: stateOf(changed, !isOver), next: [] };
  }

  /** Without those that the learner needs no more of. */
  private get latest(): Word[] {
    const studied = ({ word }: Word) => this.progress.studied(word);
    const time = (word: Word) => studied(word).learntAt ?? 0;
    const latest = this.progress.learnt.sort((a, b) => time(a) - time(b)).slice(-wordsPerPhase);
    return latest.filter((word) => !studied(word).isKnown);
  }

  /** Not at the end of the day's plan, which is celebrated. */
  private get isDue(): boolean {
    const { plan, counts } = this.progress;
    if (!plan || counts.today === 0) return false;
    return counts.today % wordsPerPhase === 0 && counts.today % plan.dailyCount !== 0;
  }
}

function stateOf(phase: Readonly<Phase> | undefined, isOpen: boolean) {
  return {
    review_cnt: phase?.done.length ?? 0,
    cur_round_cnt: phase?.words.length ?? 0,
    in_review: phase !== undefined && isOpen,
  };
}
