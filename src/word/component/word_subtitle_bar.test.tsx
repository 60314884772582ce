/*
 * Checks which parts of a sentence the subtitle bar puts in highlighted spans, and that cutting it
 * into pieces loses no text. The Chinese line is left empty so that the screen's text is the
 * English sentence alone.
 */
import { expect, test } from "vitest";
import { showApp } from "@/toolkit/testing";
import { WordSubTitleBar } from "@/word/component/word_subtitle_bar";

// A word of three letters must match exactly, so "Cats" stays plain. Longer ones may drop their
// last letter and gain up to three: "studies" fits "study", but "studiously" is five letters
// longer. The space in "makes " belongs to the matched piece.
test.each([
  ["Cats and a cat.", "cat", ["cat"]],
  ["He makes it, making do.", "make", ["makes ", "making "]],
  ["A stud studiously studies.", "study", ["studies"]],
  ["Look after it, and I look after you.", "look after", ["Look after", "look after"]],
  ["Nothing is there.", "look after", []],
  ["Nothing is there.", undefined, []],
])("in %j the word %j is highlighted", async (sentence, keyword, expected) => {
  const bar = { subtitleEnglish: sentence, subtitleChinese: "", keyword };
  const { screen } = await showApp(<WordSubTitleBar {...bar} />);
  expect([...screen.querySelectorAll("span")].map(({ textContent }) => textContent)).toEqual(
    expected,
  );
  expect(screen.textContent).toBe(sentence);
});
