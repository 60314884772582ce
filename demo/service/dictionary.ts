import { dialogueOf } from "./content/topic_category";
import type { Word } from "./content/word_book";
import { allTopics } from "./topic_progress";
import { books } from "./word_learners";

const words = new Map(books.flatMap((book) => book.words).map((word) => [word.word, word]));

/** Takes off what is no letter at both ends. */
const plain = (text: string) => text.toLowerCase().replace(/^[^a-z]+|[^a-z]+$/g, "");

/** "Tries" may come of "tri", "trie" or "try". */
const endings: readonly [ending: RegExp, ...stems: string[]][] = [
  [/ies$/, "y"],
  [/ied$/, "y"],
  [/'s$/, ""],
  [/(es|s)$/, "", "e"],
  [/s$/, ""],
  [/(ed|d)$/, "", "e"],
  [/ing$/, "", "e"],
  [/(.)\1(ed|ing)$/, "$1"],
];

/** The word of the books that somebody means who taps it in a sentence. */
export function dictionaryWord(text: string): Word | undefined {
  const word = plain(text);
  const stems = endings.flatMap(([ending, ...others]) =>
    ending.test(word) ? others.map((stem) => word.replace(ending, stem)) : [],
  );
  return [word, ...stems].map((each) => words.get(each)).find(Boolean);
}

export const cardOfWord = ({ word, phonetic, meanings }: Word) => ({
  ...{ vocabulary: word, phonetic, basic_explains: meanings, audio_id: `word-${word}` },
});

/** What the books do not have is explained by a sentence in which it is said. */
export function lookUp(text: string) {
  const known = dictionaryWord(text);
  if (known) return cardOfWord(known);
  const word = plain(text);
  const line = allTopics
    .flatMap(dialogueOf)
    .find(({ English }) => English.split(" ").map(plain).includes(word));
  if (!line) return undefined;
  const explanation = [line.English, line.Chinese];
  return { vocabulary: word, phonetic: "", basic_explains: explanation, audio_id: line.Vid };
}
