import { expect, test } from "vitest";
import { wordBooks } from "./content/word_books";
import { store } from "./store";
import { WordPhase } from "./word_phase";
import { choices, WordProgress } from "./word_progress";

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
      const { next } = new WordPhase(progress).answer(word, { isRight: true, isLearnt: true });
      return next.map((asked) => asked.word);
    });
  };
  const { right, known } = choices;
  expect(askedAfter("1", right, known, right, known, right)).toEqual([
    words[0],
    words[2],
    words[4],
  ]);
  expect(askedAfter("2", known, known, known, known, known)).toEqual([]);
});
