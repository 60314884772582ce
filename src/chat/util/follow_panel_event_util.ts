import { onQZEvent } from "@/common/util/applog";
import { textOf } from "@/toolkit/text_of";

export enum FollowMode {
  word,
  singleSentence,
  sentenceBoard,
}

/** Reports what the learner does with a word or a sentence that she reads after. */
export const FollowPanelEventUtil = {
  /** The page that the learner practises on. */
  source: undefined as string | undefined,
  /** The dialogue that a sentence is from; there is none on the page of what is to be improved. */
  topic: undefined as { theme?: string; sort?: string; degree?: string } | undefined,

  show: (item: string | undefined, mode: FollowMode) => report("show", item, mode),
  playStandardSound: (item: string | undefined, mode: FollowMode) =>
    report("read_standard", item, mode),
  playMySound: (item: string | undefined, score: number | undefined, mode: FollowMode) =>
    report("read_mine", item, mode, { score: textOf(score) }),

  /** `isAuto` for a reading that the learner has not started herself. */
  followResult(
    item: string | undefined,
    mode: FollowMode,
    { type, score, isAuto }: { type: string | undefined; score: number; isAuto: boolean },
  ): void {
    const extMap = { score: String(score), ...(mode !== FollowMode.word && { type }) };
    report(isAuto ? "auto_follow" : "read_follow", item, mode, extMap);
  },

  selectSentence({ isNext, isClick }: { isNext: boolean; isClick: boolean }): void {
    const type = isNext ? "next" : "former";
    const action = isClick ? "click" : "slide";
    const { source } = FollowPanelEventUtil;
    onQZEvent("select_sentence", { extMap: { type, source, action, ...topicFacts() } });
  },
};

function topicFacts() {
  const { source, topic } = FollowPanelEventUtil;
  if (source === "improve_page") return {};
  return { theme: topic?.theme ?? "", sort: topic?.sort ?? "", degree: topic?.degree ?? "" };
}

function report(
  action: string,
  item: string | undefined,
  mode: FollowMode,
  more: Record<string, unknown> = {},
): void {
  const { source } = FollowPanelEventUtil;
  if (mode === FollowMode.word) {
    onQZEvent("word_board", { extMap: { action, word: item, source, ...more } });
  } else {
    const extMap = { action, sentence: item, source, ...more, ...topicFacts() };
    onQZEvent("sentence_board", { extMap });
  }
}
