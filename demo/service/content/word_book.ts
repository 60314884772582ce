import type { Cover } from "../covers";
import type { Film } from "./films";

export interface Word {
  word: string;
  /** American, as the voices speak. */
  phonetic: string;
  /** "v. 借入，借用". The example has the word in its first meaning. */
  meanings: string[];
  example: [english: string, chinese: string];
  /** Two other words that belong to the same matter, with their meanings. */
  near: Record<string, string>;
  /** Two other words that look or sound alike. */
  alike: Record<string, string>;
  /** One in which somebody says the word. */
  film?: Film;
}

export interface WordBook {
  id: number;
  name: string;
  eng: string;
  fullName: string;
  category: string;
  cover: Cover;
  words: Word[];
}

/** The questions about a word by their types on a card. The right option is the first. */
export function exercisesOf({ word, meanings, example, near, alike }: Word) {
  const [explanation = ""] = meanings;
  const [meaning = ""] = explanation.replace(/^\S+ /, "").split("，");
  const [nearMeanings, alikeMeanings] = [Object.values(near), Object.values(alike)];
  return [
    { type: 1, title: "", options: [meaning, ...nearMeanings] },
    { type: 2, title: explanation, options: [word, ...Object.keys(alike)] },
    { type: 3, title: "", options: [meaning, ...alikeMeanings] },
    {
      type: 4,
      title: example[0],
      options: [meaning, ...nearMeanings.slice(1), ...alikeMeanings.slice(1)],
    },
  ];
}
