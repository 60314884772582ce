import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Column } from "@/toolkit/layout";
import { Span, Text } from "@/toolkit/text";

const highlight = 0xffffda18;
const splitCharacter = /[ \u00a0,.?!"-]/;
/** A word keeps the space behind it; other characters between words stand alone. */
const tokens = /[^ \u00a0,.?!"-]+[ \u00a0]?|[ \u00a0,.?!"-]/g;

interface Piece {
  text: string;
  isKeyword: boolean;
}

/** Also takes the forms that a word has in a sentence: "studying" for "study". */
function maybeKeyword(token: string, keyword: string): boolean {
  const word = token.trim().toLowerCase();
  if (keyword.length <= 3) return word === keyword;
  const more = word.length - keyword.length;
  return word.startsWith(keyword.slice(0, -1)) && more >= 0 && more <= 3;
}

function piecesOf(sentence: string, keyword: string): Piece[] {
  const wanted = keyword.toLowerCase();
  if (!splitCharacter.test(wanted)) {
    const found = sentence.match(tokens) ?? [];
    return found.map((text) => ({ text, isKeyword: maybeKeyword(text, wanted) }));
  }
  const pieces: Piece[] = [];
  const lower = sentence.toLowerCase();
  let end = 0;
  for (let at = lower.indexOf(wanted); at >= 0; at = lower.indexOf(wanted, end)) {
    pieces.push({ text: sentence.slice(end, at), isKeyword: false });
    end = at + wanted.length;
    pieces.push({ text: sentence.slice(at, end), isKeyword: true });
  }
  return [...pieces, { text: sentence.slice(end), isKeyword: false }];
}

/** Whether the sentence would show the word highlighted. */
export function canFindKeyword(sentence: string | undefined, keyword: string | undefined): boolean {
  if (!sentence || !keyword) return false;
  return piecesOf(sentence, keyword).some(({ isKeyword }) => isKeyword);
}

/** The content of a `Text`: the sentence in white, with the word highlighted. */
export function getHighlightSpans(sentence: string, keyword: string | undefined): ReactNode {
  if (!keyword) return sentence;
  return piecesOf(sentence, keyword).map(({ text, isKeyword }, index) =>
    isKeyword ? (
      <Span key={index} color={highlight}>
        {text}
      </Span>
    ) : (
      text
    ),
  );
}

interface WordSubTitleBarProps {
  subtitleEnglish: string;
  subtitleChinese: string;
  /** The word that the film is about. */
  keyword: string | undefined;
}

/** What is being said in a word's film. */
export function WordSubTitleBar(props: WordSubTitleBarProps) {
  const { subtitleEnglish, subtitleChinese, keyword } = props;
  return (
    <Column gap={3}>
      <Text size={20} family={QZFonts.Avenir_Heavy} color={white} align="center">
        {getHighlightSpans(subtitleEnglish, keyword)}
      </Text>
      <Text size={15} color={white} align="center">
        {subtitleChinese}
      </Text>
    </Column>
  );
}
