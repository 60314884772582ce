import { beforeEach, expect, test, vi } from "vitest";
import { Completer } from "@/toolkit/completer";
import { settleAnswers } from "@/word/manager/word_answer_service";
import { WordCounter } from "@/word/manager/word_counter";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import { WordItem } from "@/word/model/word_card";
import {
  answerCard,
  learnWords,
  makeFeed,
  startWords,
  updateRecord,
  wordOf,
} from "@/word/testing_word_feed";
import { LearnType } from "@/word/util/word_answer_types";
import { getTagLastGid, savePlanFinishData } from "@/word/util/word_cache";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const feedPath = "GET /api/feed/mirelo_word/v1/";
const reviewPath = "GET /qz_user/v1/review";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

/** A feed of a book with a plan, on screen with its first words. */
async function openBook() {
  const feed = makeFeed();
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount: 100, pushTime: "" });
  await updateRecord(feed);
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("success");
  return feed;
}

const feedRequests = () => phone.requests.filter(({ path }) => path.includes("/mirelo_word/"));

/** The first one has `offset` 2. */
const itemsOf = (words: string[]) =>
  words.map((vocabulary, index) => {
    const ezf_word = JSON.stringify({ vocabulary, offset: String(index + 2) });
    const raw_data = { service_info: { qz_data: { ezf_word } } };
    return { content: JSON.stringify({ id: `${index}`, raw_data }) };
  });

/** Answers a page of these words. */
function sendWords(words: string[], { hasMore = true } = {}): void {
  const data = itemsOf(words);
  phone.respond(feedPath, { body: { message: "success", data, has_more: hasMore } });
}

/** From now on the replies to answers come with the returned call. */
function holdReplies(): () => void {
  const held = new Completer();
  const release = phone.respond("POST /qz_user/v1/word_choice", async (_, real) => {
    const reply = await real();
    await held.promise;
    return reply;
  });
  return () => {
    release();
    held.complete();
  };
}

test("the learner answers her way to the end of a book, and stays there", async () => {
  const feed = await openBook();
  expect(await learnWords(feed, 62)).toHaveLength(62);
  const release = holdReplies();
  await learnWords(feed);
  expect(feed.currentItem).toBeUndefined();
  release();
  await expect
    .poll(() => feed.currentItem)
    .toMatchObject({ hasFinishAll: true, buttonText: ["复习一下"], totalLearntCount: 63 });
  expect(feed.pageScrollable).toBe(true);
  feed.scrollToNext();
  await expect.poll(() => feed.pageStatus).toBe("emptyData");
  await expect.poll(() => feed.pageScrollable).toBe(false);
});

test("words that were learnt without a network are not asked again when it is back", async () => {
  const feed = await openBook();
  phone.network("none");
  await learnWords(feed, 7);
  const ahead = feed.data.slice(feed.currentIndex).map(wordOf);
  phone.network("wifi");
  await settleAnswers();
  expect(feed.learningRecord.hasLearntCnt).toBe(7);
  expect(feed.data.slice(feed.currentIndex).map(wordOf)).toEqual(ahead);
});

test("the next start goes on at the card that was left, whatever copies came after it", async () => {
  const feed = await openBook();
  feed.doOnListIndexChanged(7);
  const left = wordOf(feed.currentItem);
  feed.doOnListIndexChanged(feed.data.length - 1);
  expect(feed.currentItem?.isCopy).toBe(true);
  const next = makeFeed();
  next.learningRecord = feed.learningRecord;
  next.doOnListShowEvent(true);
  await expect.poll(() => wordOf(next.currentItem)).toBe(left);
});

test("a page is asked for once, and one that comes for another learner is dropped", async () => {
  const feed = await openBook();
  const { length } = feed.data;
  const asked = feedRequests().length;
  const held = new Completer();
  phone.respond(feedPath, async (_, real) => {
    const reply = await real();
    await held.promise;
    return reply;
  });
  const late = Promise.all([feed.loadMore(), feed.loadMore()]);
  await expect.poll(() => feedRequests().length).toBe(asked + 1);
  sendWords(["sun", "moon"]);
  feed.resetUI();
  await expect.poll(() => feed.data.map(wordOf)).toEqual(["sun", "moon"]);
  held.complete();
  await late;
  expect(length).toBeGreaterThan(2);
  expect(feed.data.map(wordOf)).toEqual(["sun", "moon"]);
});

test("a failed page can be asked for again, and what is there stays", async () => {
  const feed = await openBook();
  const { length } = feed.data;
  phone.respond(feedPath, { status: 500 });
  await feed.loadMore();
  expect([feed.pageStatus, feed.data.length]).toEqual(["error", length]);
  sendWords(["sun"]);
  feed.reload();
  await expect.poll(() => feed.data.length).toBe(length + 1);
});

test("the card of the last time is not shown twice", async () => {
  sendWords(["sun", "moon"]);
  const feed = makeFeed();
  const restored = new VideoFeed();
  restored.wordItem = WordItem.fromJsonString('{"vocabulary": "sun"}');
  restored.wordItem.fromCache = true;
  feed.data.push(restored);
  feed.learningRecord.pkgTitle = feed.tag;
  feed.learningRecord.dailyCount = 10;
  await feed.loadMore();
  expect(feed.data.map(wordOf)).toEqual(["sun", "moon"]);
  expect(feed.currentWord?.fromCache).toBe(false);
});

test("a word that was answered right does not come back with the next page", async () => {
  const feed = await openBook();
  const { length } = feed.data;
  const word = wordOf(feed.currentItem)!;
  await answerCard(feed);
  sendWords([word]);
  await feed.loadMore();
  // Nothing was left of the first page, and the second one counts.
  expect(feed.data.slice(length).map(wordOf)).toEqual([word]);
  await feed.loadMore();
  expect(feed.data.slice(length)).toHaveLength(2);
});

test("an empty page does not end a book that is not learnt", async () => {
  const feed = makeFeed();
  Object.assign(feed.learningRecord, { dailyCount: 10, totalCnt: 63 });
  sendWords([], { hasMore: false });
  await feed.loadMore();
  expect(feed.pageStatus).toBe("error");
  sendWords(["sun"]);
  feed.reload();
  await expect.poll(() => feed.data.map(wordOf)).toEqual(["sun"]);
});

test("behind the last word come those that were only swiped past", async () => {
  phone.respond(feedPath, ({ query }) => {
    const data = itemsOf(["sun", "moon"]).slice(Math.max(Number(query.offset) - 1, 0));
    return { body: { message: "success", data, has_more: false } };
  });
  const feed = makeFeed();
  Object.assign(feed.learningRecord, { dailyCount: 10, totalCnt: 2 });
  await feed.loadMore();
  expect(feed.data.map(wordOf)).toEqual(["sun", "moon"]);
  await feed.loadMore();
  expect(feed.pageStatus).toBe("success");
  expect(feed.data.map(wordOf)).toEqual(["sun", "moon", "sun", "moon"]);
});

test("they come also when the last word was answered while it was on its way again", async () => {
  const held = new Completer();
  const pages = [["sun", "moon"], ["moon"], [], ["sun"]];
  phone.respond(feedPath, async () => {
    const data = itemsOf(pages.shift() ?? []);
    if (pages.length === 2) await held.promise;
    return { body: { message: "success", data, has_more: false } };
  });
  const feed = makeFeed();
  Object.assign(feed.learningRecord, { dailyCount: 10, totalCnt: 2 });
  await feed.loadMore();
  feed.doOnListIndexChanged(1);
  feed.removeSameWordFromPreloadData(feed.currentWord!);
  feed.doOnListIndexChanged(2);
  held.complete();
  await expect.poll(() => wordOf(feed.currentItem)).toBe("sun");
});

test("a word marked as known elsewhere goes, and brings a finished book back when it is not", async () => {
  sendWords(["sun", "moon", "star"], { hasMore: false });
  const feed = makeFeed();
  feed.learningRecord.pkgTitle = feed.tag;
  feed.learningRecord.dailyCount = 10;
  await feed.loadMore();
  const moon = WordItem.fromJsonString('{"vocabulary": "moon"}');
  feed.syncIKnowState(moon, true);
  expect(feed.data.map(wordOf)).toEqual(["sun", "star"]);
  sendWords(["moon"]);
  feed.syncIKnowState(moon, false);
  await expect.poll(() => feed.data.map(wordOf)).toEqual(["sun", "star", "moon"]);
});

test("a pushed word comes next, also behind the last word", async () => {
  const feed = await openBook();
  const pushed = new VideoFeed();
  feed.insertWord(pushed);
  await expect.poll(() => feed.currentItem).toBe(pushed);
  feed.doOnListIndexChanged(feed.data.length);
  const last = new VideoFeed();
  feed.insertWord(last);
  expect(feed.currentItem).toBe(last);
});

test("a card that is left while its answer is shown can be answered anew", async () => {
  const feed = await openBook();
  await answerCard(feed, 1);
  feed.scrollToNext();
  const [first] = feed.data;
  expect(first?.wordItem).toMatchObject({ answering: false, selectedOption: undefined });
});

test("the words of a list are paged through, and leave the place in the book alone", async () => {
  const items = Array.from({ length: 4 }, () =>
    Object.assign(new VideoFeed(), { wordItem: Object.assign(new WordItem(), { offset: "9" }) }),
  );
  const refresh = vi.fn<() => void>();
  const source = { items, currentIndex: 0, refresh };
  const feed = makeFeed();
  feed.wordRecordListManager = source;
  // Today's finish page belongs to the book.
  await savePlanFinishData(new PlanFinishData(), { bookId: feed.bookId });
  feed.doOnListShowEvent(true);
  await feed.plan.restoreFinishPage();
  feed.doOnListIndexChanged(1);
  expect([feed.data, refresh.mock.calls.length]).toEqual([items, 0]);
  feed.doOnListIndexChanged(2);
  expect([source.currentIndex, refresh.mock.calls.length]).toEqual([2, 1]);
  feed.removePreloadWords();
  expect([items.length, await getTagLastGid(feed.tag)]).toEqual([4, "0"]);
  expect(feedRequests()).toEqual([]);
});

test("a book is reviewed in rounds, by one type of question or another", async () => {
  const study = await openBook();
  const learnt = await learnWords(study, 12);

  const counter = new WordCounter();
  const feed = makeFeed({ learnType: LearnType.review, wordCounter: counter });
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.data.length).toBe(10);
  expect(counter).toMatchObject({ count1: 0, count2: 10 });
  await answerCard(feed);
  feed.scrollToNext();

  const byListening = makeFeed({
    learnType: LearnType.review,
    wordCounter: counter,
    questionType: 3,
  });
  byListening.syncReviewData(feed);
  byListening.doOnListShowEvent(true);
  expect(byListening.data[0]?.wordItem?.learned).toBe(true);
  expect(byListening.currentWord?.exerciseType).toBe(3);
  for (let count = 1; count < 10; count++) {
    await answerCard(byListening);
    byListening.scrollToNext();
  }
  expect(byListening.currentItem).toMatchObject({ times: 1, buttonText: ["继续复习"] });
  expect(byListening.pageScrollable).toBe(false);
  await expect.poll(() => byListening.data.length).toBe(11 + 2);
  byListening.plan.removeFinishPage();
  expect(learnt).toContain(wordOf(byListening.currentItem));
  expect(byListening.currentRound).toBe(2);
});

test("a round of review begins with its own counts also when its words are late", async () => {
  await learnWords(await openBook(), 12);
  const counter = new WordCounter();
  const feed = makeFeed({ learnType: LearnType.review, wordCounter: counter });
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.data.length).toBe(10);
  const release = phone.hold(reviewPath);
  await learnWords(feed, 10);
  expect(feed.currentItem).toMatchObject({ buttonText: ["继续复习"] });
  feed.plan.removeFinishPage();
  expect(counter).toMatchObject({ count1: 10, count2: 10 });
  release();
  await expect.poll(() => feed.currentWord).toBeTruthy();
  expect(counter).toMatchObject({ count1: 0, count2: 2 });
});

test.each([
  ["the last reply is late", () => holdReplies()],
  [
    "the last answer had no network",
    () => {
      phone.network("none");
      return () => phone.network("wifi");
    },
  ],
])("a round of review ends with its page though %s, and goes on", async (_, disturb) => {
  await learnWords(await openBook(), 12);
  const feed = makeFeed({ learnType: LearnType.review });
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.data.length).toBe(10);
  await learnWords(feed, 9);
  const recover = disturb();
  await answerCard(feed);
  feed.scrollToNext();
  expect([feed.currentItem, feed.pageStatus]).toEqual([undefined, "loading"]);
  recover();
  await expect.poll(() => feed.currentItem).toMatchObject({ times: 1, buttonText: ["继续复习"] });
  await expect.poll(() => feed.data.length).toBe(11 + 2);
});

/** The next reply gets lost, after the service has done what was asked. */
function loseReply(path: string): void {
  const release = phone.respond(path, async (_, real) => {
    release();
    await real();
    return { status: 504 };
  });
}

test("no words are missing from a review when the reply with them gets lost", async () => {
  const study = await openBook();
  const [learnt] = await learnWords(study, 1);
  const review = makeFeed({ learnType: LearnType.review });
  review.doOnListShowEvent(true);
  await expect.poll(() => wordOf(review.currentItem)).toBe(learnt);
  loseReply(reviewPath);
  await answerCard(review);
  review.scrollToNext();
  await expect.poll(() => review.data.slice(2).map(wordOf)).toEqual([learnt]);

  const wrong: unknown[] = [];
  for (let count = 0; count < 13; count++) {
    wrong.push(wordOf(study.currentItem));
    await answerCard(study, 1);
    study.scrollToNext();
  }
  const mistakes = makeFeed({ learnType: LearnType.mistakes });
  await mistakes.loadMore();
  loseReply("GET /qz_user/v1/review_wrong_words");
  await mistakes.loadMore();
  await mistakes.loadMore();
  expect(mistakes.data.slice(0, 13).map(wordOf)).toEqual(wrong);
});

test("words that are on their way come to the type of question that is chosen meanwhile", async () => {
  const feed = makeFeed({ learnType: LearnType.review });
  const held = new Completer();
  const pages = [["sun"], ["moon"]];
  phone.respond(reviewPath, async () => {
    const videos = itemsOf(pages.shift() ?? []);
    if (pages.length === 0) await held.promise;
    return { body: { code: 0, data: { videos, count: videos.length } } };
  });
  await feed.loadMore();
  void feed.loadMore();
  const byListening = makeFeed({ learnType: LearnType.review, questionType: 3 });
  byListening.syncReviewData(feed);
  void byListening.loadMore();
  held.complete();
  await expect.poll(() => byListening.data.map(wordOf)).toEqual(["sun", "moon"]);
  expect(byListening.data.map(({ wordItem }) => wordItem?.exerciseType)).toEqual([3, 3]);
  expect(phone.requests.filter(({ path }) => path.endsWith("/review"))).toHaveLength(2);
});

test("a review that fails four times in a row offers to try again", async () => {
  const feed = makeFeed({ learnType: LearnType.review });
  phone.respond(reviewPath, { status: 500 });
  await feed.loadMore();
  expect(feed.pageStatus).toBe("error");
  expect(phone.requests.filter(({ path }) => path.endsWith("/review"))).toHaveLength(4);
});

test("mistakes are reviewed from the chosen word on, until each was answered", async () => {
  const study = await openBook();
  const wrong: unknown[] = [];
  for (let count = 0; count < 3; count++) {
    wrong.push(wordOf(study.currentItem));
    await answerCard(study, 1);
    study.scrollToNext();
  }
  const feed = makeFeed({ learnType: LearnType.mistakes, wrongWord: String(wrong[1]) });
  await feed.loadMore();
  expect(feed.data.map(wordOf)).toEqual([wrong[1], wrong[2], wrong[0]]);
  expect(feed.currentWord).toMatchObject({ incorrectTimes: 1, unknownTimes: 0 });
  const finished: boolean[] = [];
  for (const index of [0, 2, 0]) {
    finished.push(await answerCard(feed, index));
    feed.scrollToNext();
  }
  expect(finished).toEqual([false, false, true]);
  expect(feed.currentItem).toMatchObject({
    wrongWordsReview: { totalCnt: 3, incorrectWords: [wrong[2]] },
  });
});
