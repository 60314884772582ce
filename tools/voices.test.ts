import { existsSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { voices } from "../demo/service/content/voices";

test("every word and line is read aloud as it stands, or tools/voices.js has to run", () => {
  const silent = voices.filter(({ id, speaker, text }) => {
    const file = `assets/voices/${id}.mp3`;
    return !existsSync(file) || !readFileSync(file).includes(`${speaker}: ${text}\0`);
  });
  expect(silent).toEqual([]);
});
