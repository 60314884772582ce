/*
 * Checks the learning content as data, so that a slip in a text fails here and not in front of a
 * learner. The words and topics of all books and categories are first flattened into one list
 * each, because doubles have to be found across them. Most checks collect the offenders and
 * compare them with an empty list, so a failure prints what is wrong.
 */
import { expect, test } from "vitest";
import { media } from "../media";
import { bareIdOf } from "./films";
import { quizzes } from "./quizzes";
import { dialogueOf, roles } from "./topic_category";
import { topicCategories } from "./topics";
import { exercisesOf, type Word } from "./word_book";
import { wordBooks } from "./word_books";

const words = wordBooks.flatMap((book) => book.words);
const topics = topicCategories.flatMap((category) => category.topics);

/**
 * Keeps each copy after the first, as indexOf finds only the first place: a, b, a gives a.
 */
const doubled = (texts: string[]) => texts.filter((text, place) => texts.indexOf(text) !== place);

/** The app marks a word in its sentence also where it has an ending. */
const isNamedIn = (sentence: string, word: string) =>
  sentence.toLowerCase().includes(word.length > 3 ? word.slice(0, -1) : word);

function gapsOf(word: Word): string[] {
  const { phonetic, meanings, example, film } = word;
  const exercises = exercisesOf(word);
  // An empty list of meanings passes the check of kinds, since every is true for it, so it needs a
  // check of its own. A word without a film gives undefined in the last two and passes them.
  const gaps = {
    "no phonetics": !phonetic,
    "a meaning without its kind": !meanings.every((text) => /^(n|v|adj|adv)\. ./.test(text)),
    "no meaning": meanings.length === 0,
    "not in its example": !isNamedIn(example[0], word.word),
    "no Chinese example": !example[1],
    "not three options": exercises.some(({ options }) => options.length !== 3),
    "an empty option": exercises.some(({ options }) => options.includes("")),
    "doubled options": exercises.some(({ options }) => doubled(options).length > 0),
    "an unknown film": film && !media.has(bareIdOf(film)),
    "not in its film": film && !isNamedIn(film.english, word.word),
  };
  return Object.entries(gaps).flatMap(([gap, isThere]) => (isThere ? `${word.word}: ${gap}` : []));
}

test("every word can be learned, and stands in one book", () => {
  expect(words.flatMap(gapsOf)).toEqual([]);
  expect(doubled(words.map(({ word }) => word))).toEqual([]);
  expect(wordBooks.filter((book) => book.words.length < 60)).toEqual([]);
});

test("every topic is a dialogue for two, with something to leave out", () => {
  const gaps = topics.filter((topic) => {
    const lines = dialogueOf(topic);
    const spoken = roles.map((role) => lines.filter(({ Role }) => Role === role).length);
    const isFull = lines.every(({ English, Chinese }) => English && Chinese);
    const hidden = lines.flatMap(({ ExcludeWordsIdx }) => ExcludeWordsIdx);
    // Each role needs four lines or more, and the left-out words must number at least half the
    // lines: 4 for a dialogue of 8, but 6 for one of 11, as 5 is below 5.5.
    return Math.min(...spoken) < 4 || !isFull || hidden.length < lines.length / 2;
  });
  expect(gaps).toEqual([]);
  expect(doubled(topics.map(({ id }) => id))).toEqual([]);
  // Each level from 0 to 5 must occur in some topic and no other may, but a single category can
  // lack one.
  expect(new Set(topics.map(({ level }) => level))).toEqual(new Set([0, 1, 2, 3, 4, 5]));
});

test("every quiz has as many questions, each with one right option of three", () => {
  const questions = quizzes.flat();
  expect(quizzes.filter((quiz) => quiz.length !== 8)).toEqual([]);
  // A set drops equal options, so this catches both a doubled option and a wrong number of them.
  expect(questions.filter(({ options }) => new Set(options).size !== 3)).toEqual([]);
  expect(doubled(questions.map(({ text }) => text))).toEqual([]);
});
