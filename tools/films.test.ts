import { expect, test } from "vitest";
import { missingFilms, oldFilms } from "./film_files";

test("every film says what its text says, or tools/films.js has to run", () => {
  expect(missingFilms).toEqual([]);
  expect(oldFilms).toEqual([]);
});
