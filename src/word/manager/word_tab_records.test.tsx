import { beforeEach, expect, test } from "vitest";
import { phoneStore } from "@/common/util/learner";
import { Completer } from "@/toolkit/completer";
import { wordTab } from "@/word/manager/word_tab";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { answerCard, book, openTab, startWords } from "@/word/testing_word_feed";
import { getTagId } from "@/word/util/word_books";
import { saveLastCard } from "@/word/util/word_cache";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const recordPath = "GET /qz_user/v1/learn_record";
const later = "出国旅行";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
  const store = await phoneStore();
  await store.setBool("first_time_install", false);
  // In later runs of the app a missing plan is made without asking.
  await store.setBool("first_launch_for_study_plan", false);
});

const requests = (end: string) => phone.requests.filter(({ path }) => path.endsWith(end));

/** The learner has made it on another phone. */
async function makePlan(tag = book): Promise<void> {
  await setOrUpdateStudyPlan({ bookId: getTagId(tag), dailyCount: 30, pushTime: "07:30:00" });
  phone.requests.length = 0;
}

/** The plan that the words come with, after how many have been sent to the service. */
async function planOfWords() {
  const feed = () => wordTab.current!.currentWordManager;
  await expect.poll(() => feed().currentWord).toBeDefined();
  return { dailyCount: feed().learningRecord.dailyCount, sent: requests("/update_plan").length };
}

/** Fetches the records `count` times at once. They are as of now, and arrive with `deliver`. */
async function fetchSlowly(tab: Awaited<ReturnType<typeof openTab>>, count = 1) {
  const held = new Completer();
  let asked = 0;
  const release = phone.respond(recordPath, async (_, real) => {
    const reply = await real();
    asked++;
    await held.promise;
    return reply;
  });
  const updates = Array.from({ length: count }, () => tab.updateWordCounter());
  await expect.poll(() => asked).toBe(count);
  release();
  return {
    deliver() {
      held.complete();
      return Promise.all(updates);
    },
  };
}

test("a plan made elsewhere stays, though this phone remembers none", async () => {
  await saveLastCard(Object.assign(new WordLearningRecord(), { pkgTitle: book }), undefined);
  await makePlan();
  await openTab();
  expect(await planOfWords()).toEqual({ dailyCount: 30, sent: 0 });
});

test("a record that does not tell of a plan does not cost the learner hers", async () => {
  await makePlan();
  const records = [{ pkg_title: book }];
  phone.respond(recordPath, { body: { code: 0, data: { records } } });
  await openTab();
  expect(await planOfWords()).toEqual({ dailyCount: 0, sent: 0 });
});

test("a book that comes later keeps its plan as well", async () => {
  await makePlan(later);
  const sendBooks = (...names: string[]) => {
    const packs = names.map((name) => ({ id: getTagId(name), name }));
    phone.respond("GET /qz_course/v1/word_pack", { body: { code: 0, data: { packs } } });
  };
  sendBooks(book);
  const tab = await openTab();
  await tab.loadRecord(book);
  sendBooks(book, later);
  await tab.loadTags();
  await expect.poll(() => tab.tags.value).toContain(later);
  phone.requests.length = 0;
  tab.jumpToTag(later);
  expect(await planOfWords()).toEqual({ dailyCount: 30, sent: 0 });
});

test("a plan stays that is saved while older records are on their way", async () => {
  await makePlan();
  const tab = await openTab();
  await planOfWords();
  const records = await fetchSlowly(tab);
  await tab.currentWordManager.plan.save(50, "08:00");
  await records.deliver();
  expect(tab.currentWordManager.learningRecord).toMatchObject({
    dailyCount: 50,
    pushTime: "08:00",
  });
});

test("a count stays that grows while older records are on their way", async () => {
  await makePlan();
  const tab = await openTab();
  await planOfWords();
  const records = await fetchSlowly(tab);
  const { wordCounter } = tab.currentWordManager;
  await answerCard(tab.currentWordManager);
  await expect.poll(() => wordCounter.count1).toBe(1);
  await records.deliver();
  expect(wordCounter.count1).toBe(1);
});

test("records that an answer has overtaken are asked for again once, whoever wants them", async () => {
  await makePlan();
  const tab = await openTab();
  await planOfWords();
  phone.requests.length = 0;
  const records = await fetchSlowly(tab, 3);
  await answerCard(tab.currentWordManager);
  await records.deliver();
  expect(requests("/learn_record")).toHaveLength(4);
});

test("records that could not be fetched anew come with the network", async () => {
  await makePlan();
  const tab = await openTab();
  await planOfWords();
  await setOrUpdateStudyPlan({ bookId: getTagId(book), dailyCount: 20, pushTime: "" });
  phone.network("none");
  expect(await tab.updateWordCounter()).toBe(false);
  phone.network("wifi");
  tab.resumeLoading();
  await expect.poll(() => tab.currentWordManager.learningRecord.dailyCount).toBe(20);
});

test("after three failures the learner is asked to try again", async () => {
  await makePlan();
  const recover = phone.respond(recordPath, { status: 500 });
  const tab = await openTab();
  await expect.poll(() => tab.currentWordManager.pageStatus).toBe("error");
  expect(requests("/learn_record")).toHaveLength(3);
  recover();
  tab.currentWordManager.reload();
  expect(await planOfWords()).toEqual({ dailyCount: 30, sent: 0 });
});
