import { existsSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { bareIdOf, type Film, films } from "../demo/service/content/films";
import { wordBooks } from "../demo/service/content/word_books";

test("every film says what its text says, or tools/films.js has to run", () => {
  const isDrawn = (id: string, { english }: Film) => {
    const file = `demo/service/media/${id}.mp4`;
    return existsSync(file) && readFileSync(file).includes(english);
  };
  const ofWords = wordBooks.flatMap(({ words }) => words.flatMap(({ film }) => film ?? []));
  const missing = [
    ...Object.values(films).filter((film) => !isDrawn(film.id, film)),
    ...ofWords.filter((film) => !isDrawn(bareIdOf(film), film)),
  ];
  expect(missing).toEqual([]);
});
