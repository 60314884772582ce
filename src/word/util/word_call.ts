import type { Reply } from "@/channels/service/route";
import { isMap, type Unread } from "@/toolkit/json";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import type { WrongWordsReview } from "@/word/model/word_review";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";

// What all requests of the words share.

export const tag = "word_http_utils";

/** The data of a success as they are; what is none may be missing in them. */
export const readData = <Data>(data: Unread<Data>, reply: Reply<Data>) =>
  isMap(reply.data) ? data : undefined;

/** Whether the item has a card with a word on it. */
export const hasWord = ({ wordItem }: VideoFeed) => !!wordItem?.vocabulary;

/** The items of a list that have a word. */
export async function parseCards(list: unknown): Promise<VideoFeed[]> {
  return (await parseVideoFeeds(list)).filter(hasWord);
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
