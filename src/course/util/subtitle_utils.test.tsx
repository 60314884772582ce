import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import {
  buildSubtitleTextSpan,
  buildSubtitleWithBlank,
  dealTextSpan,
  subtitleRuns,
} from "@/course/util/subtitle_utils";
import { showApp } from "@/toolkit/testing";
import { Text } from "@/toolkit/text";

const good = { size: 20, color: 0xff202020 };
const bad = { size: 20, color: 0xffff0000 };
const red = "rgb(255, 0, 0)";

test.each([
  ["a,b,c", ["a,", "b,", "c"]],
  ["a.b,c", ["a.b,", "c"]],
  ["Mr.Smith", ["Mr.", "Smith"]],
  ["3:30pm", ["3:", "30pm"]],
  ['fine."', ["fine.", '"']],
  ["well...", ["well..."]],
  ["a.m.", ["a.m."]],
])("%s is cut after the marks within it", (word, pieces) => {
  const words = ["So", word, "then"];
  dealTextSpan(words);
  expect(words).toEqual(["So", ...pieces, "then"]);
});

/** Badly read words stand in brackets, runs between bars. */
function marked(sentence: string, badWords: number[] | undefined, isTappable = false): string {
  const runs = subtitleRuns(sentence, badWords, good, bad, { isTappable });
  return runs.map(({ text, style }) => (style === bad ? `[${text}]` : text)).join("|");
}

test.each([
  ["Hello,world! I'm fine.", undefined, "Hello,| world!| I'm| fine."],
  ["Hello,world! I'm fine.", [1], "Hello,|[ world]|!| I'm| fine."],
  ['"Hi, Tom', [0], '"|[Hi]|,| Tom'],
  ["At 8 a.m. we don’t, no", [2, 4], "At| 8|[ a.m]|.| we|[ don’t]|,| no"],
  ["Oh (30) no", [1, 9], "Oh| (30)| no"],
])("only the letters of a badly read word are marked: %s %j", (sentence, badWords, runs) => {
  expect(marked(sentence, badWords)).toBe(runs);
});

async function showText(content: ReactNode): Promise<HTMLElement> {
  const { screen } = await showApp(<Text>{content}</Text>);
  return screen;
}

test("a tapped word is told without its marks", async () => {
  const tapped: string[] = [];
  const onWordTap = (word: string) => tapped.push(word);
  const screen = await showText(
    buildSubtitleTextSpan('Well...  "Good day! 8 a.m.', [3], good, bad, { onWordTap }),
  );
  expect(screen.textContent).toBe('Well...  "Good day! 8 a.m.');
  const words = [...screen.querySelectorAll<HTMLElement>("[role=link]")];
  for (const word of words) await userEvent.click(word);
  expect(tapped).toEqual(["Well", "Good", "day", "8", "am"]);
  expect(words.map((word) => getComputedStyle(word.children[0] ?? word).color === red)).toEqual([
    false,
    false,
    true,
    false,
    false,
  ]);
});

test.each([
  ["I am a good boy.", [1, 3], ["am", "good"]],
  ["I am a good boy.", [3, 1], ["good"]],
  ["I don't, at 8 a.m.", [1, 4], ["don't", "a.m."]],
  ["A well-known (why)", [1, 2], ["well", ""]],
  ["I am", [], []],
])("%s with blanks at %j hides %j over a white line", async (sentence, blanks, hidden) => {
  const screen = await showText(buildSubtitleWithBlank(sentence, blanks, good));
  const gaps = [...screen.querySelectorAll("span")].filter((span) => {
    const { color, textDecorationLine, textDecorationColor } = getComputedStyle(span);
    const isHidden = color === "rgba(0, 0, 0, 0)";
    return (
      isHidden && textDecorationLine === "underline" && textDecorationColor === "rgb(255, 255, 255)"
    );
  });
  expect(gaps.map((gap) => gap.textContent)).toEqual(hidden);
  expect(screen.textContent?.trim()).toBe(sentence);
});
