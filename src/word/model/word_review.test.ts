/*
 * Checks that review states keep their values through JSON and that odd shapes from the service
 * give empty results.
 */
import { expect, test } from "vitest";
import { StudyReview, WrongWordsReview } from "@/word/model/word_review";

test("a review state survives being written and read", () => {
  const json = { review_cnt: 3, cur_round_cnt: 10, in_review: true };
  expect(StudyReview.fromJson(json).toJson()).toEqual(json);
  expect(StudyReview.fromJson(undefined).toJson()).toEqual({
    review_cnt: 0,
    cur_round_cnt: 0,
    in_review: false,
  });
});

test("a mistakes review knows its words, and outlives a list in place of a map", () => {
  const review = WrongWordsReview.fromJson({
    words_info: [],
    BasicMap: { sun: { Vocabulary: "sun", BasicExplains: ["n. 太阳", "v. 晒"] } },
  });
  // The list sent as words_info is not taken for a map, so it yields no entries instead of
  // failing.
  expect(review.wordsInfo.size).toBe(0);
  // Both explanations are joined with one space.
  expect(review.basicMap.get("sun")?.explainInOneLine).toBe("n. 太阳 v. 晒");
});
