/*
 * Works out which files the demo's films need and compares them with the media folder, to tell
 * which are missing or say something else by now and which are left over. A film has its usual
 * file, an upright one also a small file, and one that belongs to a word also a bare file.
 */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { bareIdOf, type Film, films, saidAt } from "../demo/service/content/films";
import { wordBooks } from "../demo/service/content/word_books";

export { saidAt };

const folder = "demo/service/media";
/**
 * Films are compared as objects, so a word must hold the very object that `films` holds.
 */
const ofWords = new Set(wordBooks.flatMap(({ words }) => words.flatMap(({ film }) => film ?? [])));

const fileOf = (film: Film, form: "usual" | "small" | "bare", id = film.id) => ({
  film,
  form,
  path: `${folder}/${id}.mp4`,
});

export type FilmFile = ReturnType<typeof fileOf>;

const files = Object.values<Film>(films).flatMap((film) => [
  fileOf(film, "usual"),
  // The feed is also watched on slow connections.
  ...(film.height > film.width ? [fileOf(film, "small", `${film.id}-small`)] : []),
  ...(ofWords.has(film) ? [fileOf(film, "bare", bareIdOf(film))] : []),
]);

/** The title of a film is what is said in it. */
export const missingFilms = files.filter(
  ({ film, path }) => !existsSync(path) || !readFileSync(path).includes(film.english),
);

const paths = new Set(files.map(({ path }) => path));

/**
 * Files with other beginnings are never reported as old.
 */
export const oldFilms = readdirSync(folder)
  .filter((name) => /^(feed|lesson)-/.test(name))
  .map((name) => `${folder}/${name}`)
  .filter((path) => !paths.has(path));
