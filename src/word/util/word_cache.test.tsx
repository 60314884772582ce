/*
 * Checks what the word tab finds again later: the order of the books, the place in each, the last
 * card, finished plan pages and the notebook hint. Before each test a phone is started with a
 * learner signed in; the tests then save values and read them back. The values belong to a
 * learner, so some tests log out between writing and reading. Others move the clock with standAt,
 * because a stored day decides what still counts.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { startWords } from "@/word/testing_word_feed";
import {
  getTagLastGid,
  loadLastCard,
  loadPlanFinishData,
  mistakesNotebookButtonAnimationEnable,
  removePlanFinishData,
  resortTags,
  saveLastCard,
  saveLastTag,
  savePlanFinishData,
  saveTagLastGid,
} from "@/word/util/word_cache";
import { startPhone } from "../../../demo/phone/phone";

beforeEach(async () => {
  await startWords(await startPhone({ frame: false }), { isSignedIn: true });
});

/** Until the test ends it is this time of day 1 of June. */
function standAt(day: number, hours = 12, minutes = 0): void {
  // Date counts months from 0, so 5 is June, and the time is local.
  vi.setSystemTime(new Date(2020, 5, day, hours, minutes));
  onTestFinished(() => void vi.useRealTimers());
}

const fixed = ["推荐", "词库"];

test("the book left last opens first among the books, and new books come after the known ones", async () => {
  const first = [...fixed, "A", "B"];
  expect(await resortTags(first)).toBe(2);
  expect(await resortTags([...fixed])).toBe(1);
  // Index 5 is "D": it moves to place 2, so the stored order is 推荐, 词库, D, A, B, C, with index 2.
  await saveLastTag([...fixed, "A", "B", "C", "D"], 5);
  // Index 0 is no book, so this call must leave the stored order as it is.
  await saveLastTag([...fixed, "A"], 0);
  const tags = [...fixed, "new", "A", "C", "D"];
  // "B" is gone and drops out of the stored order, while "new" is unknown to it and goes last. The
  // array itself is rearranged.
  expect(await resortTags(tags)).toBe(2);
  expect(tags).toEqual([...fixed, "D", "A", "C", "new"]);
  // Its books are gone.
  expect(await resortTags([...fixed])).toBe(1);
});

test("each learner has her own places in the books", async () => {
  const account = UserAccountManager.instance;
  await saveTagLastGid("A", "7");
  await saveTagLastGid("B", "9");
  await account.logout();
  expect(await getTagLastGid("A")).toBe("0");
  await saveTagLastGid("A", "3");
  await account.oneKeyLogin();
  expect([await getTagLastGid("A"), await getTagLastGid("B")]).toEqual(["7", "9"]);
  await account.logout();
  expect([await getTagLastGid("A"), await getTagLastGid("B")]).toEqual(["3", "0"]);
});

test("the card on screen comes back to its learner, with the counts of the same day only", async () => {
  standAt(1);
  const ezf_word = JSON.stringify({ vocabulary: "sun" });
  const content = JSON.stringify({ raw_data: { service_info: { qz_data: { ezf_word } } } });
  const record = Object.assign(new WordLearningRecord(), { pkgTitle: "A", todayLearntCnt: 12 });
  await saveLastCard(record, VideoFeed.fromJson(content));
  expect((await loadLastCard()).record?.todayLearntCnt).toBe(12);
  await UserAccountManager.instance.logout();
  expect(await loadLastCard()).toEqual({ record: undefined, item: undefined });
  await signIn();
  // The record was stored on day 1, so loading sets its count to 0, but the card still comes back.
  standAt(2);
  const { item, record: next } = await loadLastCard();
  expect(item?.wordItem).toMatchObject({ vocabulary: "sun", fromCache: true });
  expect(next).toMatchObject({ pkgTitle: "A", todayLearntCnt: 0 });
  await saveLastCard(record, VideoFeed.studyPlan());
  expect((await loadLastCard()).item).toBeUndefined();
});

test("a finished plan is shown again on its day, to the learner who finished it", async () => {
  standAt(1);
  const page = new PlanFinishData({ bookId: 12, times: 2 });
  await savePlanFinishData(page, { bookId: 12 });
  expect(await loadPlanFinishData(12)).toMatchObject({ times: 2, fromCache: true });
  expect(await loadPlanFinishData(12, { isReview: true })).toBeUndefined();
  await UserAccountManager.instance.logout();
  expect(await loadPlanFinishData(12)).toBeUndefined();
  // The signed-out state has a page of its own under the same book, which must not replace hers.
  await savePlanFinishData(new PlanFinishData({ times: 5 }), { bookId: 12 });
  await signIn();
  // Her day ends at four.
  standAt(2, 3, 59);
  // Four hours earlier it is 23:59 on day 1, still the day stored with the page.
  expect(await loadPlanFinishData(12)).toMatchObject({ times: 2 });
  standAt(2, 4);
  expect(await loadPlanFinishData(12)).toBeUndefined();
  // Back on day 1 the page would count again, so only its removal can explain the empty answer.
  standAt(1);
  await removePlanFinishData(12);
  expect(await loadPlanFinishData(12)).toBeUndefined();
});

test("the mistakes notebook draws attention from the second day after a visit on", async () => {
  standAt(1, 23, 59);
  expect(await mistakesNotebookButtonAnimationEnable()).toBe(false);
  standAt(2, 23, 59);
  expect(await mistakesNotebookButtonAnimationEnable()).toBe(false);
  // Calendar days decide, not hours: after a visit on day 1 the limit is midnight at the start of
  // day 3.
  standAt(3, 0, 1);
  expect(await mistakesNotebookButtonAnimationEnable()).toBe(true);
});
