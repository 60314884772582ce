import { expect, test } from "vitest";
import { wordBooks } from "./content/word_books";
import { store } from "./store";
import { MistakesReview } from "./word_mistakes";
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
  expect(answer(dog, 2)).toMatchObject(result);
  expect(answer(dog, choices.right)).not.toHaveProperty("has_finish_round");
  expect(answer(cat, choices.right)).toMatchObject({ has_finish_round: false, total_cnt: 1 });
});
