/*
 * Puts the word books into one list, whose order voices.ts keeps.
 */
import { dailyWords } from "./daily_words";
import { travelWords } from "./travel_words";
import type { WordBook } from "./word_book";
import { workWords } from "./work_words";

export const wordBooks: readonly WordBook[] = [dailyWords, travelWords, workWords];
