import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { PlanFinishData } from "@/word/model/plan_finish_data";
import { WordItem } from "@/word/model/word_card";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { StudyReview } from "@/word/model/word_review";
import { resetAfterAnswer, WordAnswer } from "@/word/util/word_answer";
import { LearnType, type WordAnswerPost, type WordFeed } from "@/word/util/word_answer_types";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const inReview = StudyReview.fromJson({ review_cnt: 1, cur_round_cnt: 5, in_review: true });

function answerOn({ learnType = LearnType.learning, dailyCount = 10 } = {}) {
  const options = ["sun", "moon", "star"].map((text) => ({ text }));
  const card = WordItem.fromJsonString(JSON.stringify({ vocabulary: "sun", options }));
  const posts: WordAnswerPost[] = [];
  const counts: unknown[] = [];
  const finishPages: PlanFinishData[] = [];
  const nothing = () => {};
  const feed: WordFeed = {
    learnType,
    tag: "四级",
    bookId: 4,
    learningRecord: {
      dailyCount,
      hasKnownCnt: 5,
      studyReview: new StudyReview(),
      syncFromWordChoiceResponse({ hasFinishAll }) {
        this.hasFinishAll = hasFinishAll ?? this.hasFinishAll;
      },
    },
    wordCounter: {
      count1: 9,
      updateCount: ({ count1, count2 }) => counts.push([count1, count2]),
    },
    plan: {
      showFinishPage: (data) => finishPages.push(data),
      removeFinishPage: nothing,
      showMistakesFinishPage: nothing,
      endReviewRound: nothing,
    },
    removeSameWordFromPreloadData: nothing,
    removePreloadWords: nothing,
    addDataAndPreload: nothing,
    onUiUpdate: nothing,
    updateCurrentPage: nothing,
    syncIKnowState: nothing,
  };
  const answer = new WordAnswer(card, feed, {
    postWordAnswer: (post) => posts.push(post),
    getTagId: () => 4,
    saveTagLastGid: nothing,
    openWordBookPage: nothing,
  });
  const reply = (response: WordChoiceResponse) =>
    posts.at(-1)?.onReply({ studyReview: new StudyReview(), ...response });
  const choose = (index: number) => {
    const callback = vi.fn<(finished: boolean, planFinished: boolean) => void>();
    const option = card.options.find((each) => each.index === index);
    if (option) answer.select(option, callback);
    return callback;
  };
  return { answer, card, choose, counts, feed, finishPages, posts, reply };
}

test.each([
  { options: [1, 1, 1], rates: [34, 33, 33] },
  { options: [0, 0, 0], rates: [0, 0, 100] },
  { options: [0, 1, 199], rates: [0, 1, 99] },
  { options: [1, 4, 1], rates: [17, 66, 17] },
])("the percentages of $options add up to 100", ({ options, rates }) => {
  const { card, choose, reply } = answerOn();
  card.options.sort((a, b) => a.index - b.index);
  choose(2);
  reply({ options });
  expect(card.options.map(({ rate }) => rate)).toEqual(rates);
});

test("a slow service is stood in for, and its late reply still counts", () => {
  const { card, choose, reply } = answerOn();
  const callback = choose(0);
  vi.advanceTimersByTime(399);
  expect(callback).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(callback).toHaveBeenCalledTimes(1);
  expect(card.options.reduce((sum, { rate = 0 }) => sum + rate, 0)).toBe(100);
  reply({ options: [8, 0, 0] });
  expect(callback).toHaveBeenCalledTimes(2);
  expect(card.answer?.rate).toBe(100);
});

test("a failed post answers once, at once, and a right answer counts", () => {
  const { choose, counts, posts } = answerOn();
  const callback = choose(0);
  posts[0]?.onReply("lost");
  vi.advanceTimersByTime(1000);
  expect(callback).toHaveBeenCalledTimes(1);
  expect(counts).toEqual([[10, 10]]);
});

test("a wrong answer, one that was refused, and a word that was counted add nothing", () => {
  const { card, choose, counts, posts } = answerOn();
  choose(1);
  posts[0]?.onReply("lost");
  resetAfterAnswer(card);
  choose(0);
  posts[1]?.onReply("refused");
  card.countedToday = true;
  posts[1]?.onReply("lost");
  expect(counts.map((each) => (each as unknown[])[0])).toEqual([undefined, undefined, undefined]);
});

test("a word marked as known counts once, however late the reply", () => {
  const { answer, feed, reply } = answerOn();
  answer.markAsIKnowOrNot(true);
  vi.advanceTimersByTime(400);
  reply({});
  expect(feed.learningRecord.hasKnownCnt).toBe(6);
});

test("a late reply leaves the next try alone", () => {
  const { card, choose, posts } = answerOn();
  const rates = () => card.options.map(({ rate }) => rate);
  choose(1);
  vi.advanceTimersByTime(400);
  resetAfterAnswer(card);
  posts[0]?.onReply({ options: [0, 9, 0], studyReview: new StudyReview() });
  expect(rates()).toEqual([undefined, undefined, undefined]);
  choose(0);
  posts[1]?.onReply({ options: [3, 0, 0], studyReview: new StudyReview() });
  posts[0]?.onReply({ options: [0, 9, 0], studyReview: new StudyReview() });
  expect(card.answer?.rate).toBe(100);
});

test("taking back that a word is known outlasts the late reply to that mark", () => {
  const { answer, feed, posts } = answerOn();
  const sync = vi.spyOn(feed, "syncIKnowState");
  answer.markAsIKnowOrNot(true);
  answer.markAsIKnowOrNot(false);
  posts[1]?.onReply({ studyReview: new StudyReview() });
  posts[0]?.onReply({ studyReview: new StudyReview() });
  expect(sync.mock.calls.map(([, known]) => known)).toEqual([false]);
});

test("a reply that a later one has overtaken does not turn the count bar back", () => {
  const { choose, counts, posts } = answerOn();
  choose(1);
  choose(0);
  posts[1]?.onReply({ todayLearnCnt: 11, studyReview: new StudyReview() });
  posts[0]?.onReply({ todayLearnCnt: 10, studyReview: new StudyReview() });
  expect(counts).toEqual([[11, 10]]);
});

test("late words of a review still come, unless another word was learnt meanwhile", () => {
  const { answer, choose, feed, posts } = answerOn();
  const add = vi.spyOn(feed, "addDataAndPreload");
  const replyTo = (index: number, response: WordChoiceResponse = {}) =>
    posts[index]?.onReply({ studyReview: new StudyReview(), ...response });
  choose(0);
  answer.watchVideo();
  choose(1);
  for (const index of [1, 2]) replyTo(index);
  replyTo(0, { nextWords: [] });
  expect(add).toHaveBeenCalledTimes(1);
  choose(0);
  replyTo(3);
  replyTo(0, { nextWords: [] });
  expect(add).toHaveBeenCalledTimes(1);
});

test("an automatic watch is posted once, one by hand every time", () => {
  const { answer, posts } = answerOn();
  for (const isAuto of [true, true, false, false]) answer.watchVideo({ isAuto });
  expect(posts.map(({ autoWatchVideo }) => autoWatchVideo)).toEqual([true, false, false]);
});

test("a wrong choice is posted as made before the video, and leaves another try", () => {
  const { card, choose, posts } = answerOn();
  choose(1);
  expect(posts[0]).toMatchObject({ choice: 1, watchedVideo: false, scene: 1, bookId: 4 });
  expect(card.watchedVideo).toBe(true);
  resetAfterAnswer(card);
  expect(card).toMatchObject({ learned: false, selectedOption: undefined });
  expect(card.lastSelectedOption?.index).toBe(1);
});

test("the count bar ends the learning before it turns to the review", () => {
  const { card, choose, counts, reply } = answerOn();
  choose(0);
  reply({ todayLearnCnt: 10, studyReview: inReview });
  expect(card.countedToday).toBe(true);
  expect(counts).toEqual([[10, 10]]);
  vi.advanceTimersByTime(500);
  expect(counts.at(-1)).toEqual([1, 5]);
});

test("a finished review round opens the finish page", () => {
  const { choose, finishPages, reply } = answerOn({ learnType: LearnType.review });
  const callback = choose(0);
  reply({ newReview: { hasFinishRound: true } });
  expect(finishPages[0]?.buttonText).toEqual(["继续复习"]);
  expect(callback).toHaveBeenCalledWith(true, true);
});

test("the answer that finishes a book opens the finish page, a later one does not", () => {
  const { choose, finishPages, reply } = answerOn();
  const callback = choose(0);
  reply({ hasFinishAll: true });
  expect(callback).toHaveBeenLastCalledWith(true, true);
  expect(finishPages.map(({ buttonText }) => buttonText)).toEqual([["复习一下"]]);
  reply({ hasFinishAll: true });
  expect(callback).toHaveBeenLastCalledWith(false, false);
  expect(finishPages).toHaveLength(1);
});

test("a daily word in another book's feed opens no finish page", () => {
  const { card, choose, counts, finishPages, posts, reply } = answerOn();
  card.dailyWord = { id: "77", options: card.options };
  const callback = choose(0);
  expect(posts[0]).toMatchObject({ bookId: 99999, word: "77" });
  reply({ hasFinishPlan: true });
  expect(callback).toHaveBeenCalledWith(false, false);
  expect([counts, finishPages]).toEqual([[], []]);
});
