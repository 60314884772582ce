import { ask, get, type Params } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import type { WrongWordsReview } from "@/word/model/word_review";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";

// What all requests of the words share.

export const tag = "word_http_utils";

export const hasCode = ({ code }: JsonMap) => code === 0;
export const saysSuccess = ({ msg, data }: JsonMap) => msg === "success" && data != null;

interface Call {
  params?: Params;
  send?: typeof get;
  baseUrl?: string;
  isSuccess: (reply: JsonMap) => boolean;
  /** What stands in the log before the reason of a failure. */
  log: string;
  refusalLog?: string;
}

/** A text in place of the reply says why there is none; it is in the log already. */
export async function callWords(path: string, options: Call): Promise<JsonMap | string> {
  const { params, send = get, baseUrl, isSuccess, log, refusalLog = log } = options;
  const reply = await ask(send, path, params, { baseUrl });
  if (typeof reply !== "string" && isSuccess(reply)) return reply;
  const reason = textOf(reply);
  void Alog.error(tag, (typeof reply === "string" ? log : refusalLog) + reason);
  return reason;
}

export const dataOf = ({ data }: JsonMap): JsonMap => (isMap(data) ? data : {});

/** The items of a list that have a card. */
export async function parseCards(list: unknown): Promise<VideoFeed[]> {
  return (await parseVideoFeeds(list)).filter(({ wordItem }) => wordItem !== undefined);
}

export function getWordsFromFeeds(items: VideoFeed[]): string {
  return cardsOf(items)
    .map(({ logStr }) => logStr)
    .join(",");
}

export const cardsOf = (items: VideoFeed[]) => items.flatMap(({ wordItem }) => wordItem ?? []);

/** Tells each card how often the learner went wrong on its word. */
export function takeWrongTimes(cards: WordItem[], { wordsInfo }: WrongWordsReview): void {
  for (const card of cards) {
    const history = wordsInfo.get(card.vocabulary ?? "");
    card.incorrectTimes = history?.incorrectTimes ?? 0;
    card.unknownTimes = history?.unknownTimes ?? 0;
  }
}
