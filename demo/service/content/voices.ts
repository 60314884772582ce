/*
 * Flattens word books and topics into one list of texts to speak, words first.
 */
import { dialogueOf, roles } from "./topic_category";
import { topicCategories } from "./topics";
import { wordBooks } from "./word_books";

interface Voice {
  /** By which it is played. */
  id: string;
  /**
   * Has no stars, since dialogueOf strips them.
   */
  text: string;
  /**
   * Role A for words, alternating for topic lines.
   */
  speaker: (typeof roles)[number];
}

/** Everything that is read aloud. */
export const voices: readonly Voice[] = [
  ...wordBooks
    .flatMap(({ words }) => words)
    .map(({ word }) => ({ id: `word-${word}`, text: word, speaker: roles[0] })),
  ...topicCategories
    .flatMap(({ topics }) => topics.flatMap(dialogueOf))
    .map(({ Vid, English, Role }) => ({ id: Vid, text: English, speaker: Role })),
];
