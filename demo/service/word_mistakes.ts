import type { Word } from "./content/word_book";
import { media } from "./media";
import { Table } from "./store";
import { choices, type WordProgress } from "./word_progress";

/** A round through the mistakes notebook of a book. */
interface MistakesRound {
  /** "<learner>/<book>" */
  readonly id: string;
  /** The place of the next word. */
  next: number;
  /** Whether each word was chosen right at once. */
  answers: Record<string, boolean>;
  /** The word that ended the round before, while its wrong choice is still to be put right. */
  leftOver?: string | undefined;
}

const rounds = new Table<MistakesRound>("mistakes_rounds", () => []);
const wordsPerRound = 10;

export class MistakesReview {
  constructor(private readonly progress: WordProgress) {}

  /** The next words, again and again. A new round may begin with a certain word. */
  take(count: number, { isNew, first }: { isNew: boolean; first: string | undefined }): Word[] {
    const { words } = this;
    const begin = words.findIndex(({ word }) => word === first);
    const round = isNew
      ? { id: this.progress.id, next: Math.max(begin, 0), answers: {} }
      : this.round;
    const taken = words.map((_, index) => words[(round.next + index) % words.length]);
    const sent = taken.slice(0, count).flatMap((word) => word ?? []);
    rounds.put({ ...round, next: words.length ? (round.next + sent.length) % words.length : 0 });
    return sent;
  }

  /** Tells of the round once all its words have been answered. */
  answer(word: string, choice: number) {
    const { round, words } = this;
    const info = infoOf(this.progress, words);
    if (choice === choices.unknown || choice === choices.watched) return info;
    const isRight = choice === choices.right || choice === choices.known;
    if (word === round.leftOver) {
      rounds.put({ ...round, leftOver: isRight ? undefined : word });
      return info;
    }
    const answers = { ...round.answers, [word]: round.answers[word] ?? isRight };
    const answered = Object.keys(answers);
    const isOver = answered.length >= Math.min(wordsPerRound, words.length);
    const leftOver = isOver && !isRight ? word : undefined;
    rounds.put({ ...round, answers: isOver ? {} : answers, leftOver });
    return {
      ...info,
      has_finish_round: isOver,
      total_cnt: answered.length,
      incorrect_words: answered.filter((each) => !answers[each]),
      correct_words: answered.filter((each) => answers[each]),
    };
  }

  /** In the order of the book, which answers do not change. */
  private get words(): Word[] {
    return this.progress.wordsWhere(({ mistakenAt }) => mistakenAt !== undefined);
  }

  private get round(): MistakesRound {
    const { id } = this.progress;
    return rounds.get(id) ?? { id, next: 0, answers: {} };
  }
}

/** What the words are, and how often the learner went wrong on each. */
export function infoOf(progress: WordProgress, words: Word[]) {
  const history = ({ word }: Word) => {
    const { wrongTimes = 0, unknownTimes = 0 } = progress.studied(word);
    return {
      total_wrong_times: wrongTimes + unknownTimes,
      incorrect_times: wrongTimes,
      unknown_times: unknownTimes,
    };
  };
  const basics = ({ word, phonetic, meanings }: Word) => {
    const AudioId = media.has(`word-${word}`) ? `word-${word}` : "";
    return {
      Vocabulary: word,
      Pronounces: [{ Phonetic: phonetic, AudioId }],
      BasicExplains: meanings,
    };
  };
  const byWord = <T>(valueOf: (word: Word) => T) =>
    Object.fromEntries(words.map((each) => [each.word, valueOf(each)]));
  return { words_info: byWord(history), BasicMap: byWord(basics) };
}
