import { dayText } from "@/common/util/date_text";
import { learnerStore, phoneStore } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { asList, asText, parseJson } from "@/toolkit/json";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import { WordLearningRecord } from "@/word/model/word_learning_record";

// What the word tab finds again after a start of the app.

const indexKey = "key_last_index";
const orderKey = "key_last_order";
const recordKey = "key_last_learn_record";
const dateKey = "key_last_cache_date";
const cardKey = "key_last_video_feed";
const placePrefix = "key_tag_last_gid_";
const firstLaunchKey = "first_launch_for_study_plan";
const notebookKey = "key_last_enter_mistakes_time";

/** The learner's day begins at four in the morning. */
export function wordDay(): string {
  const now = new Date();
  now.setHours(now.getHours() - 4);
  return dayText(now);
}

/** A stored text that cannot be read counts as none. */
export function read<T>(text: string | undefined, build: (text: string) => T): T | undefined {
  try {
    return text === undefined ? undefined : build(text);
  } catch {
    return undefined;
  }
}

// The tabs

/** The book on screen comes to the front of the books. */
export async function saveLastTag(tags: readonly string[], index: number): Promise<void> {
  if (index <= 0) return;
  const store = await learnerStore();
  const order = [...tags];
  if (index > 2) order.splice(2, 0, ...order.splice(index, 1));
  void store.setInt(indexKey, Math.min(index, 2));
  void store.setString(orderKey, JSON.stringify(order));
}

/** Puts the tabs in their order of the last time, and answers which one to open. */
export async function resortTags(tags: string[]): Promise<number> {
  const store = await learnerStore();
  const firstBook = tags.length === 2 ? 1 : 2;
  const index = store.getInt(indexKey);
  if (index === undefined) return firstBook;
  const order = read(store.getString(orderKey), (text) => asList(parseJson(text), asText)) ?? [];
  const known = order.filter((tag) => tags.includes(tag));
  tags.splice(0, tags.length, ...new Set([...known, ...tags]));
  return Math.min(index > 0 ? index : firstBook, tags.length - 1);
}

// The book on screen

/** `item` is what is on screen; a page that cannot be read again is not kept. */
export async function saveLastCard(
  record: WordLearningRecord,
  item: VideoFeed | undefined,
): Promise<void> {
  const store = await learnerStore();
  void store.setString(recordKey, JSON.stringify(record.toJson()));
  void store.setString(dateKey, wordDay());
  if (item?.content && !record.hasFinishAll) void store.setString(cardKey, item.content);
  else store.remove(cardKey);
}

/** The learner's progress in the book that was on screen, and the card. */
export async function loadLastCard(): Promise<{
  record: WordLearningRecord | undefined;
  item: VideoFeed | undefined;
}> {
  const store = await learnerStore();
  const record = read(store.getString(recordKey), (text) =>
    WordLearningRecord.fromJson(parseJson(text)),
  );
  if (record && store.getString(dateKey) !== wordDay()) {
    record.todayLearntCnt = 0;
    record.studyReview.reviewCnt = 0;
  }
  const content = store.getString(cardKey);
  const item = content === undefined ? undefined : VideoFeed.fromJson(content);
  if (!item?.wordItem) return { record, item: undefined };
  item.wordItem.fromCache = true;
  // It may have been one, and its place is kept in any case.
  item.isCopy = true;
  return { record, item };
}

// The places in the books

/** Where the learner is in a book's feed. */
export async function getTagLastGid(tag: string): Promise<string> {
  return (await learnerStore()).getString(placePrefix + tag) ?? "0";
}

export async function saveTagLastGid(tag: string, offset: string): Promise<void> {
  void (await learnerStore()).setString(placePrefix + tag, offset);
}

// The pages that end a day's plan

const pageKey = (isReview: boolean, bookId: number) =>
  `key_${isReview ? "review" : "learn"}_plan_finish_data${bookId}`;

export async function savePlanFinishData(
  data: PlanFinishData,
  { bookId, isReview = false }: { bookId: number; isReview?: boolean },
): Promise<void> {
  const page = [wordDay(), data.toJsonString()];
  void (await learnerStore()).setStringList(pageKey(isReview, bookId), page);
}

export async function removePlanFinishData(
  bookId: number,
  { isReview = false } = {},
): Promise<void> {
  (await learnerStore()).remove(pageKey(isReview, bookId));
}

/** Only the page of this day. */
export async function loadPlanFinishData(
  bookId: number,
  { isReview = false } = {},
): Promise<PlanFinishData | undefined> {
  const [day, page] = (await learnerStore()).getStringList(pageKey(isReview, bookId)) ?? [];
  return day === wordDay() ? read(page, PlanFinishData.fromJsonString) : undefined;
}

let isFirstLaunch: boolean | undefined;

/** Whether the app runs for the first time; asked before a plan is offered. */
export async function isFirstLaunchForStudyPlan(): Promise<boolean> {
  const store = await phoneStore();
  isFirstLaunch ??= store.getBool(firstLaunchKey) ?? true;
  void store.setBool(firstLaunchKey, false);
  return isFirstLaunch;
}

// The mistakes notebook

export async function saveLastEnterMistakesNotebookTime(): Promise<void> {
  void (await learnerStore()).setInt(notebookKey, Date.now());
}

/** Whether its button breathes: who was there neither today nor yesterday may need a hint. */
export async function mistakesNotebookButtonAnimationEnable(): Promise<boolean> {
  const last = (await learnerStore()).getInt(notebookKey);
  void Alog.info("mistakes notebook button", `last enter:${last}`);
  if (last === undefined) {
    await saveLastEnterMistakesNotebookTime();
    return false;
  }
  const day = new Date(last);
  return Date.now() > new Date(day.getFullYear(), day.getMonth(), day.getDate() + 2).getTime();
}
