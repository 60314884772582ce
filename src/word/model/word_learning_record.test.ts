/*
 * Checks that a learning record survives storage, takes over partial replies, and that review
 * counters get their starting values.
 */
import { expect, test } from "vitest";
import { NewReview, WordLearningRecord } from "@/word/model/word_learning_record";

test("a record that was stored comes back whole, whatever was missing in it", () => {
  const sent = {
    pkg_id: 12,
    pkg_title: "日常生活",
    total_cnt: 3,
    has_learnt_cnt: 1,
    study_review: { review_cnt: 2, cur_round_cnt: 5, in_review: true },
  };
  const record = WordLearningRecord.fromJson(sent);
  // One of three words learnt: 1 / 3, cut to four decimals.
  expect(record.learnProgress).toBe("0.3333");
  // Going through text matters: fields the service left out are written as null and must read back
  // as undefined.
  const stored: unknown = JSON.parse(JSON.stringify(record.toJson()));
  expect(WordLearningRecord.fromJson(stored)).toEqual(record);
  expect(new WordLearningRecord().learnProgress).toBe("0");
});

test("an answer changes only what its reply tells", () => {
  const record = WordLearningRecord.fromJson({ has_finish_plan: true, today_learnt_cnt: 4 });
  record.syncFromWordChoiceResponse({ toReviewCnt: 7, hasFinishPlan: false });
  expect(record).toMatchObject({ toReviewCnt: 7, hasFinishPlan: false, todayLearntCnt: 4 });
});

test("without review counters the first round is under way", () => {
  expect(NewReview.fromJson(undefined)).toMatchObject({ roundsCnt: 1, perRoundCnt: 10 });
  // A round count of 0 is treated like a missing one.
  expect(NewReview.fromJson({ rounds_cnt: 0 })).toMatchObject({ roundsCnt: 1, perRoundCnt: 10 });
});
