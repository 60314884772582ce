import type { ReactNode } from "react";
import { Span, type TextStyle } from "@/toolkit/text";
import { TextLink } from "@/toolkit/text_link";

/** A piece of a sentence in one style. */
export interface SubtitleRun {
  text: string;
  style: TextStyle;
  /** The word in it, without its marks. */
  word?: string;
}

const cuttingMarks = [",", ".", "?", "!", ":", ";"];
const marks = /[,.?!:";<>()]/g;
const wordAmongMarks = /^([^a-zA-Z'-]*)(.*[a-zA-Z'-])?(.*)$/s;
const leadingLetters = /^[a-zA-Z']*/;

/** Cuts a word after a mark within it: "Mr.Smith" is two words. */
function splitText(word: string): [string, string] | undefined {
  const mark = cuttingMarks.find((each) => word.includes(each) && !word.endsWith(each));
  if (mark === undefined) return undefined;
  const end = word.indexOf(mark) + 1;
  return [word.slice(0, end), word.slice(end)];
}

/** Cuts the words of the list itself until no mark stands within one. */
export function dealTextSpan(words: string[]): void {
  // The iterator also visits what is inserted behind it.
  for (const [index, word] of words.entries()) {
    const pieces = splitText(word.trim());
    if (pieces) words.splice(index, 1, ...pieces);
  }
}

/** The words of a sentence, the badly read ones in their own style, but not the marks at them. */
export function subtitleRuns(
  sentence: string | undefined,
  badWordIndex: readonly number[] | undefined,
  goodWordStyle: TextStyle,
  badWordStyle: TextStyle,
  { isTappable = false } = {},
): SubtitleRun[] {
  const words = sentence?.split(" ") ?? [];
  dealTextSpan(words);
  return words.flatMap((word, index) => {
    const style = badWordIndex?.includes(index) ? badWordStyle : goodWordStyle;
    const isPlain = style === goodWordStyle && !isTappable;
    const runs = isPlain ? [{ text: word, style }] : runsOfWord(word, style, goodWordStyle);
    const [first, ...others] = runs;
    return first && index > 0 ? [{ ...first, text: ` ${first.text}` }, ...others] : runs;
  });
}

function runsOfWord(text: string, style: TextStyle, markStyle: TextStyle): SubtitleRun[] {
  const trimmed = text.trim();
  const parts = trimmed.length > 1 && trimmed.search(marks) >= 0 && wordAmongMarks.exec(trimmed);
  if (!parts) return [{ text, style, word: text }];
  const [, before = "", word = "", after = ""] = parts;
  const runs = [
    { text: before, style: markStyle },
    { text: word, style, word: word.replaceAll(marks, "") },
    { text: after, style: markStyle },
  ];
  return runs.filter((run) => run.text);
}

/** The content of a `Text`: a sentence with its badly read words marked and, if asked, tappable. */
export function buildSubtitleTextSpan(
  sentence: string | undefined,
  badWordIndex: readonly number[] | undefined,
  goodWordStyle: TextStyle,
  badWordStyle: TextStyle,
  { onWordTap }: { onWordTap?: ((word: string) => void) | undefined } = {},
): ReactNode[] {
  const isTappable = onWordTap !== undefined;
  const runs = subtitleRuns(sentence, badWordIndex, goodWordStyle, badWordStyle, { isTappable });
  return runs.map(({ text, style, word }, index) => {
    const span = (
      <Span key={index} {...style}>
        {text}
      </Span>
    );
    if (!onWordTap || !word) return span;
    return (
      <TextLink key={index} onTap={() => onWordTap(word)}>
        {span}
      </TextLink>
    );
  });
}

/** The content of a `Text`: a sentence with gaps for the words at `blankIndexes`, which ascend. */
export function buildSubtitleWithBlank(
  sentence: string | undefined,
  blankIndexes: readonly number[] | undefined,
  style: TextStyle,
): ReactNode {
  if (!sentence || !blankIndexes?.length) return <Span {...style}>{sentence}</Span>;
  let met = 0;
  const words = sentence.split(" ").map((word, index) => {
    if (blankIndexes[met] !== index) return ` ${word}`;
    met++;
    return <BlankedWord key={index} word={word} />;
  });
  return <Span {...style}>{words}</Span>;
}

function BlankedWord({ word }: { word: string }) {
  const length = blankLength(word);
  return (
    <>
      {" "}
      <span
        style={{
          color: "transparent",
          textDecorationLine: "underline",
          textDecorationColor: "white",
          textDecorationSkipInk: "none",
        }}
      >
        {word.slice(0, length)}
      </span>
      {word.slice(length)}
    </>
  );
}

function blankLength(word: string): number {
  if (word === "a.m." || word === "p.m.") return word.length;
  return leadingLetters.exec(word)?.[0].length ?? 0;
}
