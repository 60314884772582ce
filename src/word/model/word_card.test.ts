/*
 * Checks how a word card is built from JSON and how its parts follow the chosen question type.
 * Covered are the shuffled options and their placeholders, the fallback to the default exercise,
 * and the comparison of two cards of one word.
 */
import { expect, test } from "vitest";
import { WordItem } from "@/word/model/word_card";

const cardOf = (json: object) => WordItem.fromJsonString(JSON.stringify(json));

test("the first option of the service is the answer, wherever the shuffle puts it", () => {
  const texts = ["right", "b", "c", "d"];
  const card = cardOf({ options: texts.map((text) => ({ text })) });
  // The index is the option's place in the service's list, so it stays 0 after the shuffle, while
  // the labels follow the shuffled order.
  expect(card.answer).toMatchObject({ text: "right", index: 0 });
  expect(card.options).toContain(card.answer);
  expect(card.options.map(({ text }) => text).sort()).toEqual([...texts].sort());
  expect(card.options.map(({ label }) => label)).toEqual(["A", "B", "C", "D"]);
});

test("a card without options gets placeholders", () => {
  const card = cardOf({ options: [] });
  expect(card.options).toHaveLength(3);
  expect(card.answer?.text).toBe("正确答案");
});

test("a chosen question type without an exercise falls back to the default exercise", () => {
  // Two exercises share type 2, and the later one, t1, is the one found.
  const exercises = [2, 2].map((type, i) => ({ exercise_type: type, exercise_title: `t${i}` }));
  const card = cardOf({ exercise_title: "default", exercises });
  card.selectedQuestionType = 2;
  expect(card.exerciseTitle).toBe("t1");
  // The title and options fall back, yet the question type still follows the selection.
  card.selectedQuestionType = 3;
  expect(card.exerciseTitle).toBe("default");
  expect(card.options).toBe(card.defaultOptions);
  expect(card.questionType).toBe("listening");
  card.selectedQuestionType = 5;
  expect(card.questionType).toBe("unknown");
});

test("cards of a word differ by exercise until one has counted today", () => {
  const [a, b] = [1, 2].map((type) => cardOf({ vocabulary: "sun", exercise_type: type }));
  expect(a?.isSameAs(b)).toBe(false);
  // One counted card of the pair is enough, though the exercise types 1 and 2 still differ.
  if (b) b.countedToday = true;
  expect(a?.isSameAs(b)).toBe(true);
});

test("a text that is no card throws", () => {
  expect(() => WordItem.fromJsonString("[]")).toThrow(TypeError);
});
