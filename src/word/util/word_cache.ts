import { currentAccount } from "@/common/manager/account_state";
import { dayText } from "@/common/util/date_text";
import { Alog } from "@/packages/zr_alog/alog";
import { asList, asText, isMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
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
const placesOwnerKey = "key_word_places_owner";
const firstLaunchKey = "first_launch_for_study_plan";
const notebookKey = "key_last_enter_mistakes_time";

/** Who learns on this phone just now; "0" while nobody is signed in. */
export async function learnerId(): Promise<string> {
  await currentAccount.state.loginStatusReady.promise;
  return currentAccount.state.user?.userId ?? "0";
}

export const today = () => dayText(new Date());

/** A stored text that cannot be read counts as none. */
function read<T>(text: string | undefined, build: (text: string) => T): T | undefined {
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
  const preferences = await Preferences.instance();
  const order = [...tags];
  if (index > 2) order.splice(2, 0, ...order.splice(index, 1));
  void preferences.setInt(indexKey, Math.min(index, 2));
  void preferences.setString(orderKey, JSON.stringify(order));
}

/** Puts the tabs in their order of the last time, and answers which one to open. */
export async function resortTags(tags: string[]): Promise<number> {
  const preferences = await Preferences.instance();
  const firstBook = tags.length === 2 ? 1 : 2;
  const index = preferences.getInt(indexKey);
  if (index === undefined) return firstBook;
  const order =
    read(preferences.getString(orderKey), (text) => asList(parseJson(text), asText)) ?? [];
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
  const preferences = await Preferences.instance();
  void preferences.setString(recordKey, JSON.stringify(record.toJson()));
  void preferences.setString(dateKey, today());
  if (item?.content && !record.hasFinishAll) void preferences.setString(cardKey, item.content);
  else preferences.remove(cardKey);
}

/** The learner's progress in the book that was on screen, and the card. */
export async function loadLastCard(): Promise<{
  record: WordLearningRecord | undefined;
  item: VideoFeed | undefined;
}> {
  const preferences = await Preferences.instance();
  const record = read(preferences.getString(recordKey), (text) =>
    WordLearningRecord.fromJson(parseJson(text)),
  );
  if (record && preferences.getString(dateKey) !== today()) {
    record.todayLearntCnt = 0;
    record.studyReview.reviewCnt = 0;
  }
  const content = preferences.getString(cardKey);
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
  return (await placesOfLearner()).getString(placePrefix + tag) ?? "0";
}

export async function saveTagLastGid(tag: string, offset: string): Promise<void> {
  void (await placesOfLearner()).setString(placePrefix + tag, offset);
}

/** Changes the places for those of whoever is here now. */
async function placesOfLearner(): Promise<Preferences> {
  const [preferences, learner] = await Promise.all([Preferences.instance(), learnerId()]);
  const owner = preferences.getString(placesOwnerKey) ?? learner;
  void preferences.setString(placesOwnerKey, learner);
  if (owner === learner) return preferences;
  const keptKey = (id: string) => `key_word_places_${id}`;
  const keys = preferences.keys().filter((key) => key.startsWith(placePrefix));
  const places = Object.fromEntries(keys.map((key) => [key, preferences.getString(key)]));
  void preferences.setString(keptKey(owner), JSON.stringify(places));
  keys.forEach((key) => preferences.remove(key));
  const own = read(preferences.getString(keptKey(learner)), parseJson);
  for (const [key, place] of Object.entries(isMap(own) ? own : {})) {
    void preferences.setString(key, asText(place) ?? "0");
  }
  return preferences;
}

// The pages that end a day's plan

const kindOf = (isReview: boolean) => (isReview ? "review" : "learn");
const pageKey = (isReview: boolean, bookId: number) =>
  `key_${kindOf(isReview)}_plan_finish_data${bookId}`;
const pageDateKey = async (isReview: boolean, bookId: number) =>
  `key_${kindOf(isReview)}_plan_finish_time${bookId}${await learnerId()}`;

export async function savePlanFinishData(
  data: PlanFinishData,
  { bookId, isReview = false }: { bookId: number; isReview?: boolean },
): Promise<void> {
  const key = await pageDateKey(isReview, bookId);
  const preferences = await Preferences.instance();
  void preferences.setString(pageKey(isReview, bookId), data.toJsonString());
  void preferences.setString(key, today());
}

export async function removePlanFinishData(
  bookId: number,
  { isReview = false } = {},
): Promise<void> {
  const key = await pageDateKey(isReview, bookId);
  const preferences = await Preferences.instance();
  preferences.remove(pageKey(isReview, bookId));
  preferences.remove(key);
}

/** Only the page of this day. */
export async function loadPlanFinishData(
  bookId: number,
  { isReview = false } = {},
): Promise<PlanFinishData | undefined> {
  const key = await pageDateKey(isReview, bookId);
  const preferences = await Preferences.instance();
  if (preferences.getString(key) !== today()) return undefined;
  return read(preferences.getString(pageKey(isReview, bookId)), PlanFinishData.fromJsonString);
}

let isFirstLaunch: boolean | undefined;

/** Whether the app runs for the first time; asked before a plan is offered. */
export async function isFirstLaunchForStudyPlan(): Promise<boolean> {
  const preferences = await Preferences.instance();
  isFirstLaunch ??= preferences.getBool(firstLaunchKey) ?? true;
  void preferences.setBool(firstLaunchKey, false);
  return isFirstLaunch;
}

// The mistakes notebook

export async function saveLastEnterMistakesNotebookTime(): Promise<void> {
  void (await Preferences.instance()).setInt(notebookKey, Date.now());
}

/** Whether its button breathes: who was there neither today nor yesterday may need a hint. */
export async function mistakesNotebookButtonAnimationEnable(): Promise<boolean> {
  const last = (await Preferences.instance()).getInt(notebookKey);
  void Alog.info("mistakes notebook button", `last enter:${last}`);
  if (last === undefined) {
    await saveLastEnterMistakesNotebookTime();
    return false;
  }
  const day = new Date(last);
  return Date.now() > new Date(day.getFullYear(), day.getMonth(), day.getDate() + 2).getTime();
}
