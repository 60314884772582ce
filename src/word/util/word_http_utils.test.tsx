/*
 * Runs the requests for books, answers, records and study plans against the simulated service
 * behind startPhone. Each test begins with that service reset, an empty phone store and the same
 * learner. Where a test needs particular data it replaces the reply of one route with
 * phone.respond, or cuts the connection with phone.network. The helpers pageFrom and answer lead
 * through the same functions that load a book's words and post an answer.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { phoneStore, setLearner } from "@/common/util/learner";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { getTagId } from "@/word/util/word_books";
import { getWordListByTag, getWordTags } from "@/word/util/word_http_utils";
import {
  getDefaultDailyCountForPlan,
  getLearningWordCountPlan,
  setOrUpdateStudyPlan,
} from "@/word/util/word_plan_http_utils";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const book = "日常生活";
const feedPath = "/api/feed/mirelo_word/v1/";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // A list of books left in the store would make getWordTags call onTags once more than the tests
  // expect.
  (await phoneStore()).clear();
  setLearner("anna");
});

/**
 * A failure comes back as a text; throwing it here lets the tests use the page directly.
 */
async function pageFrom(offset: string) {
  const page = await getWordListByTag(getTagId(book), offset);
  if (typeof page === "string") throw new Error(page);
  return page;
}

const wordOf = ({ wordItem }: VideoFeed) => wordItem?.vocabulary;

/**
 * The service class replies through a callback, which the promise turns into something to await. A
 * text as the result means that the answer failed.
 */
function answer(item: VideoFeed, choice: number): Promise<WordChoiceResponse | string> {
  const { wordItem, gid } = item;
  const facts = { choice, word: wordItem?.vocabulary, gid, bookId: getTagId(book), learnType: 0 };
  const rest = { exerciseType: 1, scene: 1, manualExercise: 0, watchedVideo: false };
  return new Promise((onReply) => {
    wordAnswerService.postWordAnswer({ ...facts, ...rest, autoWatchVideo: false, onReply });
  });
}

test("a book is loaded, answered and read on until it is learnt", async () => {
  const onTags = vi.fn<(tags: string[]) => void>();
  expect(await getWordTags(onTags)).toBe(true);
  // Nothing was stored before, so the only call comes from the service's reply.
  expect(onTags).toHaveBeenCalledTimes(1);
  expect(onTags.mock.lastCall?.[0].slice(0, 3)).toEqual(["推荐", "词库", book]);
  const plan = { bookId: getTagId(book), dailyCount: 25, pushTime: "19:00:00" };
  expect(await setOrUpdateStudyPlan(plan)).toBe(true);

  const { items, hasMore } = await pageFrom("0");
  expect(hasMore).toBe(true);
  const [first, second] = items;
  expect(first?.wordItem?.options.map(({ label }) => label)).toEqual(["A", "B", "C"]);
  // It begins at the place that the app has kept.
  expect(wordOf((await pageFrom(second?.wordItem?.offset ?? "")).items[0]!)).toBe(wordOf(second!));

  // Choice 2 is wrong here: the word is not counted and can still be learnt in the loop below.
  expect(await answer(first!, 2)).toMatchObject({ todayLearnCnt: 0, hasFinishPlan: undefined });
  const finished: number[] = [];
  // Choice 0 is right for every item, so both counts grow by one with each reply.
  for (const [index, item] of items.entries()) {
    const reply = await answer(item, 0);
    expect(reply).toMatchObject({ todayLearnCnt: index + 1, hasLearntCnt: index + 1 });
    if (typeof reply === "object" && reply.hasFinishPlan) finished.push(index + 1);
  }
  // With 25 words a day the plan is finished after 25 and 50 words, and once more with the last
  // word of the book.
  expect(finished).toEqual([25, 50, items.length]);
  // A word that is already learnt raises no count and does not report the finished plan a second
  // time.
  expect(await answer(first!, 0)).toMatchObject({
    todayLearnCnt: items.length,
    hasFinishPlan: undefined,
  });
  // An empty page without more to come is the regular end of a book, not a failure.
  expect(await pageFrom("1")).toEqual({ items: [], hasMore: false });

  const answered = await getLearningRecord(LearningRecordType.all);
  if (typeof answered === "string") throw new Error(answered);
  const record = answered.records.find(({ pkgTitle }) => pkgTitle === book);
  // The time was sent with seconds, "19:00:00", and is read back without them.
  expect(record).toMatchObject({ dailyCount: 25, pushTime: "19:00", hasFinishAll: true });
});

test("further questions on a word follow the page, the first one of each word before the second", async () => {
  const exercises = [1, 2, 3].map((exercise_type) => ({ exercise_type }));
  const content = (vocabulary: string, extra_exercise_type: number[]) => {
    const ezf_word = JSON.stringify({ vocabulary, exercises, extra_exercise_type });
    return JSON.stringify({ raw_data: { service_info: { qz_data: { ezf_word } } } });
  };
  // The empty entry in the middle has no word and must drop out without disturbing its neighbours.
  const data = [{ content: content("A", [1, 3]) }, {}, { content: content("B", [2]) }];
  phone.respond(`GET ${feedPath}`, { body: { message: "success", data } });
  const { items } = await pageFrom("0");
  const shown = items.map((item) => `${wordOf(item)}${item.wordItem?.exerciseType}`);
  // The page's own cards come first, with type 0. The first round of further questions gives A1
  // and B2; the second gives only A3, as B has no second type.
  expect(shown).toEqual(["A0", "B0", "A1", "B2", "A3"]);
  expect(items.map(({ isCopy }) => isCopy)).toEqual([false, false, true, true, true]);
});

test("a book ends only when the service says so in a page", async () => {
  // Only the first reply ends the book. The second has no word yet does not say that the book is
  // over, and in the third has_more does not count because the reply is an error.
  const replies = [
    { message: "success", data: [], has_more: false },
    { message: "success", data: [{ content: "{}" }] },
    { message: "error", has_more: false },
    "no JSON",
  ];
  const ends: unknown[] = [];
  for (const body of replies) {
    phone.respond(`GET ${feedPath}`, { body });
    const page = await getWordListByTag(12, "0");
    ends.push(typeof page === "string" ? "failed" : page.hasMore);
  }
  expect(ends).toEqual([false, "failed", "failed", "failed"]);
});

test("the books of the last start are there at once, until the service tells of others", async () => {
  const onTags = vi.fn<(tags: string[]) => void>();
  await getWordTags(() => {});
  // The stored list is told at once; the service then sends the same one, so onTags is not called
  // again.
  await getWordTags(onTags);
  expect(onTags).toHaveBeenCalledTimes(1);
  // The pack without an id is left out, and so is the one named like the fixed tab 词库.
  const packs = [{ id: 3, name: "四级" }, { name: "damaged" }, { id: 4, name: "词库" }];
  phone.respond("GET /qz_course/v1/word_pack", { body: { code: 0, data: { packs } } });
  await getWordTags(onTags);
  expect(onTags.mock.lastCall).toEqual([["推荐", "词库", "四级"]]);
  // A reply without packs counts as no answer, so all four tries fail; the stored books have been
  // told by then.
  phone.respond("GET /qz_course/v1/word_pack", { body: { code: 0, data: {} } });
  onTags.mockClear();
  expect(await getWordTags(onTags)).toBe(false);
  expect(onTags.mock.calls).toEqual([[["推荐", "词库", "四级"]]]);
});

test("a reply that got lost on its way is had a moment later", async () => {
  const { items } = await pageFrom("0");
  // The service takes the answer, but its reply never arrives. The replacement is released first,
  // so that the repeated request gets the usual reply.
  const release = phone.respond("POST /qz_user/v1/word_choice", async (_, real) => {
    release();
    await real();
    return new Promise(() => {});
  });
  // Faked only now, after the page has been loaded in real time.
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  let reply: WordChoiceResponse | string | undefined;
  void answer(items[0]!, 0).then((result) => (reply = result));
  while (!reply) await vi.advanceTimersByTimeAsync(100);
  // The service has received the answer twice but counts the word once.
  expect(reply).toMatchObject({ todayLearnCnt: 1 });
});

test("an answer that the service refused is told from one that got lost", async () => {
  const [item] = (await pageFrom("0")).items;
  phone.respond("POST /qz_user/v1/word_choice", { body: { code: 1004, data: null } });
  expect(await answer(item!, 0)).toBe("refused");
  phone.network("none");
  expect(await answer(item!, 0)).toBe("lost");
});

// Counts are kept up to the first one that takes the whole book in a day: of 5, 10, 20, 30 and 50
// for 12 words, 20 still stays, because 10 is not above 12, and 30 goes. The learner's own count
// is added and chosen; otherwise the default of 10 is chosen, or the first offer if 10 is not
// among them.
test.each([
  { total: 12, given: [5, 10, 20, 30, 50], offered: "5×3 10×2 20×1", first: 1 },
  { total: 25, given: [15, 25, 50, 100], offered: "15×2 25×1 50×1", first: 0 },
  { total: 12, given: [30, 50], offered: "30×1", first: 0 },
  { total: 60, given: [5, 10, 20], own: 30, offered: "5×12 10×6 20×3 30×2", first: 3 },
])("daily counts for $total words", async ({ total, given, own, offered, first }) => {
  const data = {
    total_cnt: total,
    default_cnt: 10,
    count_list: given,
    default_push_time: "7:5:00",
  };
  phone.respond("GET /qz_user/v1/default_count", { body: { code: 0, data } });
  const plan = await getLearningWordCountPlan(12, own);
  expect(plan.offers.map(({ count, days }) => `${count}×${days}`).join(" ")).toBe(offered);
  expect([plan.first, plan.offers[0]?.pushTime]).toEqual([first, "07:05"]);
  phone.network("none");
  // Without a network the 10 can only come from the plan request above, which remembers the
  // service's default; with nothing remembered it would be 5.
  expect(await getDefaultDailyCountForPlan()).toBe(10);
});
