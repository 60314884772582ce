import { ChatTopic } from "@/chat/model/chat_topic";
import { type Callbacks, chatGet, chatPostJson, nothing } from "@/chat/util/chat_request";
import { asInt, asList, isMap, type JsonMap } from "@/toolkit/json";
import { WordSentence } from "@/word/model/review_item";

// What the learner has practised. Friends and blocked users are in `chat_http_util`.

/** A part of a longer list. */
interface RecordPage<T> {
  items: T[];
  hasMore: boolean;
  offset: number;
  total: number;
}

type PageRequest = { count: number; offset: number | undefined };

const pageOf = <T>(data: JsonMap, items: T[] | undefined): RecordPage<T> => ({
  items: items ?? [],
  hasMore: data.has_more === true,
  offset: asInt(data.offset) ?? 0,
  total: asInt(data.total) ?? 0,
});

/** Words that the learner is to practise again. */
export function getToBeImprovedWordRecord(
  params: PageRequest,
  callbacks: Callbacks<RecordPage<WordSentence>>,
): void {
  const read = (data: JsonMap) => pageOf(data, asList(data.words, WordSentence.fromWord));
  chatGet("/qz_study/v1/word", { params: { ...params }, read, ...callbacks });
}

/** Sentences that the learner is to practise again. */
export function getToBeImprovedSentenceRecord(
  params: PageRequest,
  callbacks: Callbacks<RecordPage<WordSentence>>,
): void {
  const read = (data: JsonMap) => pageOf(data, asList(data.sentences, WordSentence.fromJson));
  chatGet("/qz_study/v1/sentence", { params: { ...params }, read, ...callbacks });
}

/** Topics by how well they are known. */
export function getStudyTopicRecord(
  params: PageRequest & { status: number },
  callbacks: Callbacks<RecordPage<ChatTopic>>,
): void {
  const read = (data: JsonMap) => pageOf(data, asList(data.Topics, ChatTopic.fromJson));
  chatGet("/qz_study/v1/study_topic", { params: { ...params }, read, ...callbacks });
}

/** How many topics have each status; "-1" stands for all. */
export function getStudyTopicCountRecord(callbacks: Callbacks<Map<string, number>>): void {
  const read = ({ Status }: JsonMap) =>
    new Map(
      Object.entries(isMap(Status) ? Status : {}).map(([status, count]) => [
        status,
        asInt(count) ?? 0,
      ]),
    );
  chatGet("/qz_study/v1/study_topic/count", { read, ...callbacks });
}

export function getTopicDetail(
  topicId: string,
  callbacks: Callbacks<{ star: number; sentences: WordSentence[] }>,
): void {
  const read = ({ Star, Dialogue }: JsonMap) => ({
    star: asInt(Star) ?? 0,
    sentences: asList(Dialogue, WordSentence.fromJson) ?? [],
  });
  chatGet(`/qz_study/v1/topic/${encodeURIComponent(topicId)}`, { read, ...callbacks });
}

/** What the dictionary says about a word. */
export function getWordInfo(word: string, callbacks: Callbacks<WordSentence>): void {
  const read = ({ words }: JsonMap) => {
    const card = isMap(words) ? WordSentence.fromWord(words[word]) : undefined;
    if (!card) throw new TypeError("The dictionary does not have the word");
    return card;
  };
  chatGet("/qz_study/v1/dictionary", { params: { word }, read, ...callbacks });
}

/** Reports somebody. `urls` are those of pictures. */
export function report(
  {
    userId,
    reasons,
    description,
    urls,
    roomId,
    reportType = 0,
  }: {
    userId: string;
    reasons: readonly string[];
    description: string;
    urls: readonly string[];
    roomId?: string | undefined;
    reportType?: number | undefined;
  },
  callbacks: Callbacks<void>,
): void {
  const params = {
    report_type: reportType,
    // Some ids are too long for a number.
    target_user_id: BigInt(userId),
    reason: reasons,
    description,
    attach: urls,
    room_id: roomId ?? "",
  };
  chatPostJson("/qz_user/v1/report", { params, read: nothing, ...callbacks });
}
