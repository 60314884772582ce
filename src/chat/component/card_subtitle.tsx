import type { ReactNode } from "react";
import { measureTextWidth } from "@/common/component/auto_size_text";
import { grey } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import {
  buildSubtitleTextSpan,
  type SubtitleRun,
  subtitleRuns,
} from "@/course/util/subtitle_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { Column } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Span, Text, type TextStyle } from "@/toolkit/text";
import type { WordSentence } from "@/word/model/review_item";

/** How much of the English text shows; each step but the last two gives more help. */
type Progress = "origin" | "allEmpty" | "underline" | "fill" | "refill" | "allFill";

interface CardSubTitleProps {
  sentence: WordSentence;
  englishFontSize?: number;
  chineseFontSize?: number;
  textAlignLeft?: boolean;
  /** Shows the last score behind the text. */
  withScore?: boolean;
  maxLines?: number;
  paddingBetweenEngAndCh?: number;
  /** Without it words cannot be tapped. */
  onWordTap?: ((word: string) => void) | undefined;
}

const black = 0xff0d0d0d;
const red = 0xffff6363;
const mostHeight = 140;
const usualSizes = { english: 20, chinese: 16 };
/** How many words stay visible. */
const revealed: Partial<Record<Progress, number>> = { underline: 0, fill: 1, refill: 2 };

/** A sentence above its translation. Its English text can be hidden, and comes back step by step. */
export class CardSubTitle extends State<CardSubTitleProps> {
  private progress: Progress = "origin";
  /** The places, among the words that can be hidden, of those that stay visible. */
  private readonly shown = new Set<number>();
  private sizes = { english: 0, chinese: 0 };

  protected override initState(): void {
    const { englishFontSize, chineseFontSize, sentence } = this.props;
    const fitting = fittingSizes(sentence, this.context.screen.width - 40);
    this.sizes = {
      english: Math.min(englishFontSize ?? usualSizes.english, fitting.english),
      chinese: Math.min(chineseFontSize ?? usualSizes.chinese, fitting.chinese),
    };
  }

  private get englishStyle(): TextStyle {
    return { color: black, size: this.sizes.english, family: QZFonts.Avenir_Medium };
  }

  /** Gives the next help with the text; false when there is none. */
  nextStep(): boolean {
    const { eng = "", wordIndex = [] } = this.props.sentence;
    const count = eng.split(" ").length - wordIndex.length;
    void Alog.info("CardSubTitle", `${this.progress} to next step,indexes count:${count}`);
    if (!this.mounted) return false;
    const next: Record<Progress, Progress | undefined> = {
      origin: "allEmpty",
      allEmpty: count > 0 ? "underline" : undefined,
      underline: count > 0 ? "fill" : undefined,
      fill: count > 1 ? "refill" : undefined,
      refill: count > 2 ? "allFill" : undefined,
      allFill: undefined,
    };
    const step = next[this.progress];
    if (step) this.setState(() => (this.progress = step));
    return step !== undefined;
  }

  reset(): void {
    this.shown.clear();
    this.setState(() => (this.progress = "origin"));
  }

  /** How much help the text gives, as analytics name it. */
  getType(): string {
    const { eng = "", wordIndex = [] } = this.props.sentence;
    const count = eng.split(" ").length - wordIndex.length;
    const types: Record<Progress, string> = {
      origin: "tips",
      allEmpty: "no_tips",
      underline: wordIndex.length > 0 ? "few_tips" : "no_tips",
      fill: count > 1 ? "few_tips" : "tips",
      refill: count > 2 ? "few_tips" : "tips",
      allFill: "tips",
    };
    return types[this.progress];
  }

  protected build(): ReactNode {
    const { sentence, textAlignLeft = true, maxLines = 50 } = this.props;
    const align = textAlignLeft ? "left" : "right";
    return (
      <Column cross={textAlignLeft ? "start" : "end"} gap={this.props.paddingBetweenEngAndCh ?? 4}>
        <Text maxLines={maxLines} align={align}>
          {this.buildEnglish()}
        </Text>
        <Text size={this.sizes.chinese} color={grey} align={align}>
          {sentence.ch}
        </Text>
      </Column>
    );
  }

  private buildEnglish(): ReactNode {
    const { sentence, withScore, onWordTap } = this.props;
    const { eng, wordIndex, score } = sentence;
    const style = this.englishStyle;
    const marked = { ...style, color: red };
    // In white on white it keeps its room.
    if (this.progress === "allEmpty")
      return (
        <Span {...style} color={0x00ffffff}>
          {eng}
        </Span>
      );
    const count = revealed[this.progress];
    return (
      <>
        {count === undefined
          ? buildSubtitleTextSpan(eng, wordIndex, style, marked, { onWordTap })
          : this.hideWords(subtitleRuns(eng, wordIndex, style, marked), count)}
        {withScore && score !== undefined && (
          <span style={{ whiteSpace: "nowrap" }}>
            <Span size={this.sizes.english} color={grey}>
              <b>（</b>
              {score}
              <b>分）</b>
            </Span>
          </span>
        )}
      </>
    );
  }

  /** Puts lines in the place of all words but the marked ones and `count` others. */
  private hideWords(runs: SubtitleRun[], count: number): ReactNode {
    const hideable = runs.filter(({ text, style }) => style.color === black && hasLetters(text));
    while (this.shown.size < Math.min(count, hideable.length)) {
      this.shown.add(Math.floor(Math.random() * hideable.length));
    }
    return runs.map((run, index) => {
      const place = hideable.indexOf(run);
      const isShown = place < 0 || (count > 0 && this.shown.has(place));
      return (
        <Span key={index} {...run.style}>
          {isShown ? run.text : blankOf(run.text)}
        </Span>
      );
    });
  }
}

const hasLetters = (text: string) => text.trim().length > 1 || /[a-z]/i.test(text);

/** A line as long as the word; a mark behind the word stays. */
function blankOf(text: string): ReactNode {
  const word = text.trim();
  const mark = /[^a-z]$/i.exec(word)?.[0] ?? "";
  return (
    <>
      {text.startsWith(" ") && " "}
      <u>{"\u00a0\u00a0".repeat(word.length - mark.length)}</u>
      {mark}
    </>
  );
}

/** Smaller sizes for a sentence of three lines or more. */
function fittingSizes({ eng = "", ch = "" }: WordSentence, width: number) {
  const linesOf = (text: string, size: number, family?: string) =>
    Math.ceil(measureTextWidth(text, size, family) / width);
  if (linesOf(eng, usualSizes.english, QZFonts.Avenir_Medium) < 3) return usualSizes;
  let { english, chinese } = usualSizes;
  const heightOf = () =>
    linesOf(eng, english, QZFonts.Avenir_Medium) * english * 1.4 +
    linesOf(ch, chinese) * chinese * 1.4;
  while (heightOf() + 4 > mostHeight && chinese > 8) {
    english -= english === usualSizes.english ? 2 : 1;
    chinese--;
  }
  return { english, chinese };
}
