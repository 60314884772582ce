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
  words: Word[];
}
