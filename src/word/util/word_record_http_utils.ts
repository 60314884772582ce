import type { Earnings } from "@/channels/service/red_packet";
import type { ArgsOf, DataFrom } from "@/channels/service/route";
import { askFor, badData, get } from "@/common/util/http_util";
import { OfLearner } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asBool, asInt, asList, asText, fieldsOf, isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import type { VideoFeed } from "@/word/model/video_feed";
import { WordItem } from "@/word/model/word_card";
import { NewReview, WordLearningRecord } from "@/word/model/word_learning_record";
import { WordQuestionType } from "@/word/model/word_question_type";
import { WrongWordsReview } from "@/word/model/word_review";
import { getTagById } from "@/word/util/word_books";
import {
  cardsOf,
  getWordsFromFeeds,
  parseCards,
  readData,
  tag,
  takeWrongTimes,
} from "@/word/util/word_call";

// None of these throws: a text in place of the result says why there is none.

/** The lists of a book, as the service numbers them. */
export enum WordListType {
  learnt,
  unlearnt,
  mastered,
  toReview,
}

/** What comes when a list's words have no cards; asking again may help. */
export const missingCards = "missing_word_item_error";

interface WordRecordPage {
  items: VideoFeed[];
  hasMore: boolean;
  /** By how many places the next page lies further on. */
  itemCount: number;
}

interface WordRecordRequest {
  bookId: number;
  type: WordListType;
  offset: number;
  mayGoOn?: (() => boolean) | undefined;
}

export async function getWordRecordList(
  request: WordRecordRequest,
): Promise<WordRecordPage | string> {
  const data = await askWordList(request);
  if (typeof data === "string") return data;
  const { type } = request;
  const itemCount = Array.isArray(data.videos) ? data.videos.length : 0;
  const items = await parseCards(data.videos);
  if (items.length === 0) {
    const line = `getWordRecordList: word record list is empty, type:${type} data:${textOf(data)}`;
    void Alog.error(tag, line);
    if (itemCount > 0) return missingCards;
  }
  const known = isMap(data.is_known) ? data.is_known : undefined;
  for (const card of cardsOf(items)) {
    card.learned = true;
    if (type === WordListType.mastered) card.iKnow = true;
    if (type === WordListType.learnt && known) card.iKnow = known[card.vocabulary ?? ""] === true;
  }
  return { items, hasMore: asBool(data.has_more) ?? true, itemCount };
}

/** How many words each of a book's lists has, in the order of their tabs. */
export async function getWordRecordCounts(
  bookId: number,
  mayGoOn?: () => boolean,
): Promise<number[] | string> {
  const data = await askWordList({ bookId, type: WordListType.learnt, offset: 0, mayGoOn });
  if (typeof data === "string") return data;
  const { has_learnt_total, unlearnt_total, to_review_total, has_known_total } = data;
  const totals = [has_learnt_total, unlearnt_total, to_review_total, has_known_total].map(asInt);
  return totals.some((total) => total !== undefined) ? totals.map((total) => total ?? 0) : badData;
}

function askWordList(
  request: WordRecordRequest,
): Promise<DataFrom<"GET /qz_user/v1/word_list"> | string> {
  const { bookId, type, offset, mayGoOn } = request;
  const params = { list_type: type, pkg_id: bookId, offset, count: 15, only_total: 0 };
  return askFor(get, "/qz_user/v1/word_list", readData, params, { mayGoOn });
}

export enum LearningRecordType {
  wordBook,
  all,
}

/** Whether the learner has wrong words in any book, as her first records of this run said. */
export const hasWrongWords = new OfLearner(() => new Completer<boolean>());

export interface LearningRecords {
  records: WordLearningRecord[];
  byCategory: Map<string, WordLearningRecord[]>;
  /** In any book. */
  hasWrongWords: boolean;
}

/** The learner's progress in one book, or in all of them. */
export async function getLearningRecord(
  recordType: LearningRecordType,
  { bookId = 0, needPlan = false, needTodayLearn = false } = {},
  mayGoOn?: () => boolean,
): Promise<LearningRecords | string> {
  const { value: isKnown } = hasWrongWords;
  const params = {
    get_type: recordType,
    pkg_id: bookId,
    today_learn: Number(needTodayLearn),
    today_review: 0,
    need_plan: Number(needPlan),
  };
  const path = "/qz_user/v1/learn_record";
  const reply = await askFor(get, path, readRecords, params, { mayGoOn });
  if (recordType === LearningRecordType.all) {
    isKnown.complete(typeof reply === "string" || reply.hasWrongWords);
  }
  return reply;
}

function readRecords(data: DataFrom<"GET /qz_user/v1/learn_record">): LearningRecords | undefined {
  const records = asList(data.records, WordLearningRecord.fromJson)?.filter(
    ({ id, pkgTitle }) => id !== undefined && pkgTitle,
  );
  if (!records) return undefined;
  if (records.length === 0) void Alog.error(tag, "learning record is empty");
  const categories = asList(data.categories, asText) ?? [];
  const byCategory = new Map(categories.map((name) => [name, [] as WordLearningRecord[]]));
  for (const record of records) {
    const { category = "" } = record;
    const others = byCategory.get(category);
    if (others) others.push(record);
    else byCategory.set(category, [record]);
  }
  return { records, byCategory, hasWrongWords: asBool(data.if_has_wrong_words) ?? true };
}

/**
 * The next cards of the mistakes review; the first request may name the word to begin with. The
 * service sends them once, but again to a request with the same id.
 */
export async function getReviewWrongWords(request: {
  bookId: number;
  firstRequest: boolean;
  word?: string | undefined;
  requestId: string;
}): Promise<VideoFeed[] | string> {
  const { bookId, firstRequest, word, requestId } = request;
  const log = "getReviewWrongWordList: ";
  const data = await askFor(
    get,
    "/qz_user/v1/review_wrong_words",
    readData,
    { count: 12, pkg_id: bookId, word, is_first: Number(firstRequest) },
    { headers: { "x-request-id": requestId } },
  );
  if (typeof data === "string") return data;
  const items = await parseCards(data.review_words);
  takeWrongTimes(cardsOf(items), WrongWordsReview.fromJson(data));
  if (items.length === 0) {
    void Alog.error(tag, `${log}wrong word list is empty ${textOf(data)}`);
    return badData;
  }
  void Alog.debug(tag, log + items.length);
  return items;
}

interface WrongWordsPage {
  cards: WordItem[];
  hasMore: boolean;
  /** By how many places the next page lies further on; 0 in the first one of an empty notebook. */
  count: number;
}

/** A page of the mistakes notebook, in the clever order (0) or by the number of mistakes (1). */
export async function getWrongWordsList(request: {
  bookId: number;
  type: number;
  firstRequest: boolean;
  offset?: number | undefined;
  mayGoOn?: (() => boolean) | undefined;
}): Promise<WrongWordsPage | string> {
  const { bookId, type, offset, firstRequest, mayGoOn } = request;
  const params: ArgsOf<"GET", "/qz_user/v1/wrong_words_list"> = {
    list_type: type,
    count: 12,
    pkg_id: bookId,
    offset,
    is_first: Number(firstRequest),
  };
  const path = "/qz_user/v1/wrong_words_list";
  const data = await askFor(get, path, readData, params, { mayGoOn });
  if (typeof data === "string") return data;
  const count = asInt(data.count);
  const infos = fieldsOf(data.BasicMap);
  const words = asList(data.words, asText) ?? [];
  const cards = words
    .filter((word) => word !== "")
    .map((word) => WordItem.fromWrongWordJson(infos[word], word));
  takeWrongTimes(cards, WrongWordsReview.fromJson(data));
  if (count !== 0 && cards.length === 0) {
    void Alog.error(tag, `getWrongWordsList: wrong words list is empty ${textOf(data)}`);
    return badData;
  }
  void Alog.debug(tag, `getWrongWordsList:${cards.length}`);
  return { cards, hasMore: data.has_more === true, count: count ?? words.length };
}

export interface ReviewPage {
  progress: NewReview;
  scholarship: number;
  questionTypes: WordQuestionType[];
  /** Empty when nothing is due. */
  items: VideoFeed[];
  hasMore: boolean;
}

/** The next cards of a book's review, as those of the mistakes. `reviewClear` begins it anew. */
export async function getReviewWordList(
  bookId: number,
  requestId: string,
  { reviewClear = false } = {},
): Promise<ReviewPage | string> {
  const params = {
    page_size: 10,
    pkg_id: bookId,
    only_count: 0,
    review_clear: Number(reviewClear),
  };
  const headers = { "x-request-id": requestId };
  const data = await askFor(get, "/qz_user/v1/review", readData, params, { headers });
  if (typeof data === "string") return data;
  const isDue = asInt(data.count) !== 0;
  const items = isDue ? await parseCards(data.videos) : [];
  if (isDue && items.length === 0) {
    void Alog.error(tag, `getReviewWordList: review word list is empty ${textOf(data)}`);
    return badData;
  }
  void Alog.debug(tag, `复习${getTagById(bookId)}(${bookId}): ${getWordsFromFeeds(items)}`);
  for (const card of cardsOf(items)) card.iKnow = data.all_has_known === true;
  const scholarship = isMap<Earnings>(data.scholarship) ? asInt(data.scholarship.total) : undefined;
  return {
    progress: NewReview.fromJson(data.new_review),
    scholarship: scholarship ?? 0,
    questionTypes: asList(data.exercise_type_list, WordQuestionType.fromJson) ?? [],
    items,
    hasMore: data.has_more === true,
  };
}
