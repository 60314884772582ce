/*
 * Puts one merged book ahead of the single word books, and finds a learner's progress in the book
 * that a request names.
 */
import type { Context } from "hono";
import { accountOf } from "./accounts";
import type { WordBook } from "./content/word_book";
import { wordBooks } from "./content/word_books";
import { failure } from "./envelope";
import { WordProgress } from "./word_progress";

/** Holds the words of all others. */
const generalBook: WordBook = {
  id: 9999,
  name: "词库",
  eng: "word_bank",
  fullName: "全部单词",
  category: "综合",
  cover: "exams",
  words: [
    ...new Map(wordBooks.flatMap(({ words }) => words).map((word) => [word.word, word])).values(),
  ],
};

export const books = [generalBook, ...wordBooks];

/**
 * Requests without an account all share this one learner, and so one progress.
 */
export const learnerOf = (context: Context) => accountOf(context)?.id ?? "guest";

/**
 * A missing or non-numeric id becomes NaN, which equals no book's id, so callers must handle
 * undefined.
 */
export function progressOf(context: Context, bookId: string | undefined): WordProgress | undefined {
  const book = books.find(({ id }) => id === Number(bookId));
  return book && new WordProgress(learnerOf(context), book);
}

export const noBook = (context: Context) => failure(context, 1004, "词书不存在");
