import type { ArgsOf, DataFrom } from "@/channels/service/route";
import type { Place } from "@/channels/service/study";
import { ChatTopic } from "@/chat/model/chat_topic";
import { askFor, get, post } from "@/common/util/http_util";
import { asInt, asList, isMap, type Unread } from "@/toolkit/json";
import { WordSentence } from "@/word/model/review_item";

// What the learner has practised. Each of these answers a text when it fails.

/** What is asked for of a longer list; without an offset its start. */
export type Part = ArgsOf<"GET", "/qz_study/v1/word">;

export interface RecordPage<T> {
  items: T[];
  hasMore: boolean;
  /** Where the next page begins. */
  offset: number;
  total: number;
}

function readPage<T>(
  list: unknown,
  read: (json: unknown) => T | undefined,
  place: Unread<Place>,
): RecordPage<T> | undefined {
  const items = list === null ? [] : asList(list, read);
  if (!items) return undefined;
  const [offset, total] = [asInt(place.offset) ?? 0, asInt(place.total) ?? items.length];
  return { items, hasMore: place.has_more === true, offset, total };
}

/** Words that the learner is to practise again. */
export function getToBeImprovedWordRecord(part: Part, mayGoOn?: () => boolean) {
  const read = ({ words, ...place }: DataFrom<"GET /qz_study/v1/word">) =>
    readPage(words, WordSentence.fromWord, place);
  return askFor(get, "/qz_study/v1/word", read, part, { mayGoOn });
}

/** Sentences that the learner is to practise again. */
export function getToBeImprovedSentenceRecord(part: Part, mayGoOn?: () => boolean) {
  const read = ({ sentences, ...place }: DataFrom<"GET /qz_study/v1/sentence">) =>
    readPage(sentences, WordSentence.fromJson, place);
  return askFor(get, "/qz_study/v1/sentence", read, part, { mayGoOn });
}

/** Topics by how well they are known. */
export function getStudyTopicRecord(part: Part & { status: number }) {
  const read = (json: unknown) => {
    const topic = ChatTopic.fromJson(json);
    return topic?.canBeListed ? topic : undefined;
  };
  return askFor(
    get,
    "/qz_study/v1/study_topic",
    ({ Topics, ...place }) => readPage(Topics, read, place),
    part,
  );
}

/** The lines of a topic. */
export function getTopicDetail(topicId: string): Promise<WordSentence[] | string> {
  const read = ({ Dialogue }: DataFrom<"GET /qz_study/v1/topic/:id">) =>
    asList(Dialogue, WordSentence.fromJson);
  return askFor(get, `/qz_study/v1/topic/${encodeURIComponent(topicId)}`, read);
}

/** What the dictionary says about a word. */
export function getWordInfo(word: string): Promise<WordSentence | string> {
  const read = ({ words }: DataFrom<"GET /qz_study/v1/dictionary">) =>
    isMap(words) ? WordSentence.fromWord(words[word]) : undefined;
  return askFor(get, "/qz_study/v1/dictionary", read, { word });
}

interface Report {
  /** By which the service takes it once, however often it is sent. */
  id: string;
  userId: string;
  reasons: readonly string[];
  description: string;
  /** Of pictures. */
  urls: readonly string[];
  roomId?: string | undefined;
  reportType: number;
}

/** Reports somebody. Answers null, or a text that says why it failed. */
export function report(reported: Report): Promise<null | string> {
  const params = {
    report_type: reported.reportType,
    // Some ids are too long for a number.
    target_user_id: /^\d+$/.test(reported.userId) ? BigInt(reported.userId) : reported.userId,
    reason: reported.reasons,
    description: reported.description,
    attach: reported.urls,
    room_id: reported.roomId ?? "",
  };
  const headers = { "Content-Type": "application/json", "x-request-id": reported.id };
  const options = { headers, isRepeatable: true };
  return askFor(post, "/qz_user/v1/report", () => null, params, options);
}
