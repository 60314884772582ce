/*
 * Plays learners through the phases between new words, the mistakes rounds and the book review,
 * with the real first book. Progress and rounds live in tables that the modules share, so each
 * learner id here belongs to one test case. The review objects hold no state of their own, which
 * is why the tests make a new one for each answer.
 */
import { expect, test } from "vitest";
import type { Word } from "./content/word_book";
import { wordBooks } from "./content/word_books";
import { store } from "./store";
import { MistakesReview } from "./word_mistakes";
import { WordPhase } from "./word_phase";
import { choices, WordProgress } from "./word_progress";
import { WordReview } from "./word_review";

test("between new words only those are asked again that the learner has not mastered", async () => {
  await store.load();
  const [book] = wordBooks;
  if (!book) throw new Error("No book");
  const words = book.words.map(({ word }) => word);
  const askedAfter = (learner: string, ...answers: number[]) => {
    const progress = new WordProgress(learner, book);
    progress.setPlan(10, "");
    return answers.flatMap((choice, index) => {
      const word = words[index] ?? "";
      progress.answer(word, choice);
      // The progress must note the answer first, as the phase reads today's count and the latest
      // words from it.
      const { next } = new WordPhase(progress).answer(word, { isRight: true, isLearnt: true });
      return next.map((asked) => asked.word);
    });
  };
  const { right, known } = choices;
  // Only the fifth answer opens a phase: 5 is a multiple of five but not of the daily 10. The
  // known words at places 1 and 3 drop out of the latest five.
  expect(askedAfter("1", right, known, right, known, right)).toEqual([
    words[0],
    words[2],
    words[4],
  ]);
  // A phase is due here too, but with all five words known nothing is left to ask, so none is
  // stored.
  expect(askedAfter("2", known, known, known, known, known)).toEqual([]);
});

test("the new word that is on screen as old ones come does not end their review, the next one does", async () => {
  await store.load();
  const [book] = wordBooks;
  if (!book) throw new Error("No book");
  const progress = new WordProgress("5", book);
  progress.setPlan(10, "");
  const learn = ({ word }: Word) => {
    progress.answer(word, choices.right);
    return new WordPhase(progress).answer(word, { isRight: true, isLearnt: true }).state;
  };
  const states = book.words.slice(0, 7).map(learn);
  // The fifth word opens the review, the sixth only marks it as passed, and the seventh closes it
  // although no old word was answered.
  expect(states.map((state) => state.in_review)).toEqual([
    ...[false, false, false, false],
    ...[true, true, false],
  ]);
});

test("a round through the mistakes judges each word by its first answer, and ends once", async () => {
  await store.load();
  const [book] = wordBooks;
  const [cat = "", dog = ""] = book?.words.map(({ word }) => word) ?? [];
  if (!book) throw new Error("No book");
  const progress = new WordProgress("3", book);
  for (const word of [cat, dog]) progress.answer(word, 1);
  const answer = (word: string, choice: number) =>
    new MistakesReview(progress).answer(word, choice);
  expect(answer(cat, choices.right)).toMatchObject({ has_finish_round: false });
  const result = { has_finish_round: true, incorrect_words: [dog], correct_words: [cat] };
  // Two mistakes make a round of two, less than the usual ten, so the second answer ends it.
  expect(answer(dog, 2)).toMatchObject(result);
  // This puts the word that ended the round right. It counts for neither the old round nor the
  // next.
  expect(answer(dog, choices.right)).not.toHaveProperty("has_finish_round");
  expect(answer(cat, choices.right)).toMatchObject({ has_finish_round: false, total_cnt: 1 });
});

test("a book counts as reviewed only once all of it is learnt", async () => {
  await store.load();
  const [book] = wordBooks;
  if (!book) throw new Error("No book");
  const progress = new WordProgress("4", book);
  const reviewAll = (words: Word[]) => {
    for (const { word } of words) progress.answer(word, choices.right);
    return words.map(({ word }) => new WordReview(progress).answer(word, choices.right)).at(-1);
  };
  const [first, ...others] = book.words;
  if (!first) throw new Error("No word");
  expect(reviewAll([first])).toMatchObject({ has_finish_round: true, has_finish_all: false });
  // The first call ended a walk, so its word is due again. It stays in the open round until it is
  // answered last, when nothing is due or left to learn.
  expect(reviewAll([...others, first])).toMatchObject({ has_finish_all: true });
});
