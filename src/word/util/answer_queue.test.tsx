/*
 * Checks how answers to word cards are kept on the phone and brought to the service when the
 * network, the service or the session fails. The tests open a book as a signed-in learner, change
 * the network or the replies of the simulated phone, then call postKeptAnswers or wait. They judge
 * by the request log, which is often emptied midway so that just the later posts count. A reply
 * set with phone.respond is lifted by calling the function it returns.
 */
import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { learnerStore } from "@/common/util/learner";
import { Completer } from "@/toolkit/completer";
import { postKeptAnswers, wordAnswerService } from "@/word/manager/word_answer_service";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import {
  answerCard,
  learnWords,
  makeFeed,
  startWords,
  updateRecord,
} from "@/word/testing_word_feed";
import { queueAnswer } from "@/word/util/answer_queue";
import { WordAnswer } from "@/word/util/word_answer";
import type { PostedAnswer } from "@/word/util/word_answer_types";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const answerPath = "POST /qz_user/v1/word_choice";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone, { isSignedIn: true });
});

/**
 * The plan has to be set before updateRecord, so that the record fetched includes it. Returns once
 * the feed has loaded its words.
 */
async function openBook({ dailyCount }: { dailyCount: number }) {
  const feed = makeFeed();
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount, pushTime: "" });
  await updateRecord(feed);
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("success");
  return feed;
}

/**
 * A base for answers made without a card; tests add the word they need.
 */
const wordOnly: PostedAnswer = {
  choice: 0,
  bookId: 12,
  word: undefined,
  gid: undefined,
  learnType: 0,
  exerciseType: 1,
  scene: 1,
  manualExercise: 0,
  watchedVideo: false,
  autoWatchVideo: false,
};

/**
 * The words posted since the log was last emptied, in sending order and with repeats.
 */
const posted = () =>
  phone.requests
    .filter(({ path }) => path.endsWith("/word_choice"))
    .map(({ body }) => (body as { word: string }).word);

test("answers without a network count at once, and reach the service in their order", async () => {
  const feed = await openBook({ dailyCount: 3 });
  phone.network("none");
  for (let count = 0; count < 3; count++) {
    await answerCard(feed);
    feed.scrollToNext();
  }
  // The counter moves with the answer itself, while the learning record waits for replies and so
  // still shows 0.
  expect(feed.wordCounter.count1).toBe(3);
  expect(feed.learningRecord.hasLearntCnt).toBe(0);
  phone.requests.length = 0;
  phone.network("wifi");
  await postKeptAnswers();
  expect(posted()).toEqual(["breakfast", "rain", "neighbor"]);
  expect(feed.learningRecord.hasLearntCnt).toBe(3);
  // The plan was finished meanwhile.
  const next = feed.data[feed.currentIndex + 1];
  expect(next).toBeInstanceOf(PlanFinishData);
  expect(next).toMatchObject({ times: 1, todayCount: 3 });
});

test("what the service refuses is not sent again, what it never answers waits behind the others", async () => {
  const feed = await openBook({ dailyCount: 30 });
  phone.network("none");
  for (let count = 0; count < 3; count++) {
    await answerCard(feed);
    feed.scrollToNext();
  }
  phone.requests.length = 0;
  // Three fates for three answers: a refusal by code for "breakfast", a server error for "rain",
  // and the real reply for "neighbor".
  phone.respond(answerPath, ({ body }, real) => {
    const { word } = body as { word: string };
    if (word === "breakfast") return { body: { code: 1004, data: null } };
    return word === "rain" ? { status: 500 } : real();
  });
  const times = (word: string) => posted().filter((each) => each === word).length;
  phone.network("wifi");
  // One call may end before the last word has had its turn, so this repeats until "neighbor" is
  // posted.
  while (times("neighbor") === 0) await postKeptAnswers();
  // The refusal settles "breakfast" after one post, whereas "rain" is tried five times before it
  // steps behind "neighbor".
  expect(["breakfast", "rain"].map(times)).toEqual([1, 5]);
});

test("an answer is on the phone before it goes out, until the service has taken it", async () => {
  const feed = await openBook({ dailyCount: 30 });
  // The stored entry is JSON text inside a JSON list, so its quotes carry backslashes, and the
  // search has to include them.
  const isKept = () => Object.values(localStorage).some((entry) => entry.includes('\\"choice\\":'));
  const kept: boolean[] = [];
  // Only a choice has counts.
  phone.respond(answerPath, () => {
    // Runs while the request is open, and so shows whether the answer was stored before it was
    // sent.
    kept.push(isKept());
    return { body: { code: 0, data: { options: null, today_learn_cnt: 7 } } };
  });
  await answerCard(feed);
  // A single answer would give 1, so 7 proves that the count of the reply was taken over.
  await expect.poll(() => feed.wordCounter.count1).toBe(7);
  await postKeptAnswers();
  // One post, made while the answer was stored, and nothing left afterwards.
  expect([kept, isKept()]).toEqual([[true], false]);
});

test("an answer that the service never takes is left in peace, and no mark overtakes it", async () => {
  const feed = await openBook({ dailyCount: 30 });
  // Made before the feed moves on, so that it stays bound to the first card, "breakfast".
  const first = new WordAnswer(feed.currentWord!, feed, wordAnswerService);
  phone.requests.length = 0;
  phone.respond(answerPath, ({ body }, real) =>
    (body as { word: string }).word === "breakfast" ? { status: 500 } : real(),
  );
  await learnWords(feed, 14);
  await new Promise<void>((resolve) => first.markAsIKnowOrNot(true, resolve));
  await postKeptAnswers();
  // Fourteen words are learnt meanwhile, so the bound shows that the stuck answer is not retried
  // along with each new one.
  expect(posted().filter((word) => word === "breakfast").length).toBeLessThan(7);
  const marks = phone.requests.filter(({ body }) => (body as { choice?: string })?.choice === "99");
  // The mark belongs to "breakfast", whose answer still waits, so it must not have been posted.
  expect(marks).toEqual([]);
});

test("an answer whose reply got lost counts once, and what it has finished shows", async () => {
  const feed = await openBook({ dailyCount: 2 });
  await answerCard(feed);
  feed.scrollToNext();
  const recover = phone.respond(answerPath, async (_, real) => {
    // The service does record the answer; only its reply is replaced by an error, so the app has
    // to send it again.
    await real();
    return { status: 504 };
  });
  await answerCard(feed);
  recover();
  await postKeptAnswers();
  // With a plan of two words, todayCount 2 shows that the repeated post was not counted as a
  // third.
  expect(feed.data[feed.currentIndex + 1]).toMatchObject({ times: 1, todayCount: 2 });
});

test("a session that has run out refuses no answer", async () => {
  const feed = await openBook({ dailyCount: 30 });
  const account = UserAccountManager.instance;
  const recover = phone.respond(answerPath, { body: { code: 1001, msg: "请先登录" } });
  // The phone must deny the login as well, for the account to end up signed out.
  const signIn = phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", false);
  await answerCard(feed);
  // Both overrides may be lifted only after the sign-out has happened, or the new login would not
  // be tested.
  await expect.poll(() => account.isLogin).toBe(false);
  recover();
  signIn();
  phone.requests.length = 0;
  await account.oneKeyLogin();
  await postKeptAnswers();
  expect(posted()).toEqual(["breakfast"]);
});

test("answers outlive a service that stumbles, and are sent again without a word", async () => {
  const feed = await openBook({ dailyCount: 30 });
  const recover = phone.respond(answerPath, { body: { code: 5001, msg: "busy", data: null } });
  await answerCard(feed);
  await postKeptAnswers();
  recover();
  phone.requests.length = 0;
  // Nothing here calls postKeptAnswers after the service recovers; the new attempt has to come by
  // itself.
  await expect.poll(posted).toEqual(["breakfast"]);
});

// posts lists the choices expected on the wire: 99 sets the mark and 98 takes it back. After a
// failed first attempt the 99 goes out again before the 98; a request that is merely slow is not
// repeated.
test.each([
  ["that the service hears late of", { isSlow: false, status: 500, posts: [99, 99, 98] }],
  ["that got lost on its way", { isSlow: true, status: 500, posts: [99, 99, 98] }],
  ["that is still on its way", { isSlow: true, status: 200, posts: [99, 98] }],
])("a mark %s can be taken back for good", async (_, { isSlow, status, posts }) => {
  const feed = await openBook({ dailyCount: 30 });
  const answer = new WordAnswer(feed.currentWord!, feed, wordAnswerService);
  const mark = (isKnown: boolean) =>
    new Promise<void>((resolve) => answer.markAsIKnowOrNot(isKnown, resolve));
  // Holds back the first reply in the slow cases and is completed at once in the other.
  const held = new Completer();
  if (!isSlow) held.complete();
  const recover = phone.respond(answerPath, async (_request, real) => {
    await held.promise;
    return status === 200 ? real() : { status };
  });
  phone.requests.length = 0;
  await mark(true);
  // Affects later requests only; the one already held still ends with the status of its case.
  recover();
  await mark(false);
  await postKeptAnswers();
  // Completed only now, so both marks and postKeptAnswers had to return while the first request
  // was open.
  held.complete();
  const choices = () =>
    phone.requests
      .filter(({ path }) => path.endsWith("/word_choice"))
      .map(({ body }) => Number((body as { choice: unknown }).choice));
  await expect.poll(choices).toEqual(posts);
});

test("an entry that cannot be read holds up no answer, and those of earlier versions go out", async () => {
  const feed = await openBook({ dailyCount: 30 });
  // Earlier entries call the book pkgId, so the field is renamed to imitate one.
  const { bookId: pkgId, ...answer } = wordOnly;
  const old = JSON.stringify({ answer: { ...answer, pkgId, word: "sun" }, tries: 2 });
  // Three unusable entries come before the good one: broken JSON, JSON that is no object, and an
  // object without an answer.
  await (await learnerStore()).setStringList("key_word_answers", ["{", "null", "{}", old]);
  phone.network("none");
  await answerCard(feed);
  feed.scrollToNext();
  phone.requests.length = 0;
  phone.network("wifi");
  await answerCard(feed);
  // The fresh answer goes first, then the kept ones in stored order, "sun" before "breakfast".
  await expect.poll(posted).toEqual(["rain", "sun", "breakfast"]);
});

test("the answers of a learner wait until she is back", async () => {
  const feed = await openBook({ dailyCount: 30 });
  phone.network("none");
  await answerCard(feed);
  const account = UserAccountManager.instance;
  await account.logout();
  phone.requests.length = 0;
  phone.network("wifi");
  await postKeptAnswers();
  // After logout her answer stays on the phone, even with the network back.
  expect(posted()).toEqual([]);
  await account.oneKeyLogin();
  await postKeptAnswers();
  expect(posted()).toEqual(["breakfast"]);
  await updateRecord(feed);
  expect(feed.learningRecord.hasLearntCnt).toBe(1);
});

test("one learner's answers do not wait for those of another", async () => {
  const feed = await openBook({ dailyCount: 30 });
  phone.network("none");
  await answerCard(feed);
  phone.network("wifi");
  phone.requests.length = 0;
  const held = new Completer();
  const answerAll = phone.respond(answerPath, async (_, real) => {
    await held.promise;
    return real();
  });
  // Not awaited, because it cannot end before held is completed below.
  const former = postKeptAnswers();
  await expect.poll(posted).toEqual(["breakfast"]);
  // From here replies are real again, while the first learner's request remains open.
  answerAll();
  await UserAccountManager.instance.logout();
  // After the logout learnerStore gives a different learner's store, so "rain" joins another queue
  // than "breakfast".
  queueAnswer(await learnerStore(), { ...wordOnly, word: "rain" });
  await postKeptAnswers();
  expect(posted()).toEqual(["breakfast", "rain"]);
  held.complete();
  // Lets the first learner's post finish, so that it does not run on into another test.
  await former;
});
