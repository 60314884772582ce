import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { applogChannel } from "@/channels/applog";
import { signIn } from "@/common/testing_learner";
import { learnerStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { keepPlan } from "@/word/manager/kept_plan";
import { VideoListManager } from "@/word/manager/video_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import { WordTagsManager } from "@/word/manager/word_tags_manager";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import { WordItem } from "@/word/model/word_card";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { answerCard, openTab, startWords, wordOf } from "@/word/testing_word_feed";
import { saveLastCard } from "@/word/util/word_cache";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const [daily, travel, work] = ["日常生活", "出国旅行", "职场英语"];
const recordPath = "GET /qz_user/v1/learn_record";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
  // A first start waits for seconds.
  await (await Preferences.instance()).setBool("first_time_install", false);
});

const makePlan = (bookId: number) => setOrUpdateStudyPlan({ bookId, dailyCount: 10, pushTime: "" });

async function openPlannedTab(): Promise<WordTagsManager> {
  await Promise.all([makePlan(12), makePlan(13)]);
  const tab = await openTab();
  await expect.poll(() => tab.currentWordManager.currentWord).toBeDefined();
  return tab;
}

/** What was reported by an event of this name. */
function reported(name: string): unknown[] {
  return phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => event === name)
    .map(({ extJsonStr }) => JSON.parse(extJsonStr));
}

test("the next start brings the book, the card and the counts back, also without a network", async () => {
  const tab = await openPlannedTab();
  tab.turnTo(travel!);
  await expect.poll(() => tab.currentWordManager.currentWord).toBeDefined();
  await answerCard(tab.currentWordManager);
  await expect.poll(() => tab.currentWordManager.wordCounter.count1).toBe(1);
  tab.currentWordManager.scrollToNext();
  const word = wordOf(tab.currentWordManager.currentItem);
  tab.save();
  phone.network("none");
  const next = await openTab();
  expect([next.currentTag, next.tags.value.indexOf(travel!)]).toEqual([travel, 2]);
  const { currentWordManager: feed } = next;
  expect(wordOf(feed.currentItem)).toBe(word);
  expect(feed.wordCounter).toMatchObject({ count1: 1, count2: 10 });

  // Another book's card is not brought into this one.
  await saveLastCard(Object.assign(new WordLearningRecord(), { pkgTitle: work }), feed.currentItem);
  expect((await openTab()).currentWordManager.data).toEqual([]);
});

test("a changed list of books leaves the learner where she is", async () => {
  const tab = await openPlannedTab();
  tab.turnTo(travel!);
  const feed = tab.currentWordManager;
  const sendBooks = async (...packs: object[]) => {
    phone.respond("GET /qz_course/v1/word_pack", { body: { code: 0, data: { packs } } });
    await tab.loadTags();
  };
  const [a, b, c] = [daily, travel, "New"].map((name, index) => ({ id: index + 12, name }));
  await sendBooks(c!, b!);
  await expect.poll(() => tab.tags.value).toEqual(["推荐", "词库", "New", travel]);
  expect([tab.selectedTag.value, tab.currentWordManager]).toEqual([travel, feed]);
  expect(feed.listShown).toBe(true);
  await sendBooks(a!);
  await expect.poll(() => tab.selectedTag.value).toBe(daily);
  expect([feed.listShown, tab.currentWordManager.listShown]).toEqual([false, true]);
  // Also while she looks at the short videos there is a way back to a book, and her plan is that one's.
  tab.turnTo("推荐");
  const told: string[] = [];
  const center = NotificationCenter.instance;
  center.addObserverWithName(told, "updateLearningRecord", () => told.push(tab.currentTag));
  onTestFinished(() => center.removeObserver(told));
  await sendBooks(b!);
  await expect.poll(() => tab.currentTag).toBe(travel);
  expect([tab.selectedTag.value, told]).toEqual(["推荐", [travel]]);
});

test("books that are new to the phone come with the network", async () => {
  phone.network("none");
  const tab = await openTab();
  await expect.poll(() => tab.status.value).toBe("error");
  const packs = [{ id: 15, name: "New" }];
  phone.respond("GET /qz_course/v1/word_pack", { body: { code: 0, data: { packs } } });
  phone.network("wifi");
  tab.resumeLoading();
  await expect.poll(() => tab.tags.value).toContain("New");
});

test("who signs in finds her own plan and words, whatever comes late for the one before", async () => {
  const tab = await openPlannedTab();
  const feed = tab.currentWordManager;
  const asked = new Completer();
  const held = new Completer();
  const answerAll = phone.respond(recordPath, async (_, real) => {
    const reply = await real();
    asked.complete();
    await held.promise;
    return reply;
  });
  const late = tab.updateWordCounter();
  await asked.promise;
  answerAll();
  await signIn();
  const changed = tab.changeLearner();
  expect([feed.data, feed.learningRecord.dailyCount]).toEqual([[], 0]);
  await changed;
  held.complete();
  await late;
  expect(feed.learningRecord).toMatchObject({ pkgTitle: daily, dailyCount: 0 });
});

test("what one learner has answered comes to the next one as well", async () => {
  const tab = await openPlannedTab();
  const feed = tab.currentWordManager;
  const word = wordOf(feed.currentItem);
  await answerCard(feed);
  await signIn();
  await makePlan(12);
  await tab.changeLearner();
  await expect.poll(() => feed.data.map(wordOf)).toContain(word);
});

test("a plan kept over the phone's settings is sent at each start, until the service has taken it", async () => {
  keepPlan(await learnerStore(), { bookId: 12, dailyCount: 20, pushTime: "19:00" });
  const sent = () => phone.requests.filter(({ path }) => path.endsWith("/update_plan")).length;
  const recover = phone.respond("POST /qz_user/v1/update_plan", { status: 500 });
  await (await openTab()).loadRecord(daily!);
  recover();
  const tab = await openTab();
  await tab.loadRecord(daily!);
  const asked = sent();
  await (await openTab()).loadRecord(daily!);
  expect(sent()).toBe(asked);
  expect(tab.currentWordManager.learningRecord).toMatchObject({
    dailyCount: 20,
    pushTime: "19:00",
  });
});

test("counts and celebrations end at four in the morning", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2030, 5, 1, 23) });
  onTestFinished(() => void vi.useRealTimers());
  const tab = await openPlannedTab();
  const { wordCounter } = tab.currentWordManager;
  await tab.loadRecord(daily!);
  const { data, plan } = tab.currentWordManager;
  await answerCard(tab.currentWordManager);
  const page = new PlanFinishData({ times: 1 });
  plan.showFinishPage(page);
  for (const [hour, count] of [
    [27, 1],
    [28, 0],
  ] as const) {
    vi.setSystemTime(new Date(2030, 5, 1, hour, 1));
    tab.lookAtDay();
    expect([wordCounter.count1, data.includes(page)]).toEqual([count, count === 1]);
  }
});

test("what a notification brings waits for the books, and then comes next", async () => {
  await makePlan(12);
  const item = Object.assign(new VideoFeed(), { wordItem: new WordItem() });
  wordTab.pushed = item;
  const tab = await openTab();
  await expect.poll(() => tab.currentWordManager.data).toContain(item);
  expect(wordTab.pushed).toBeUndefined();
});

test("a video without a word is played among the short videos", async () => {
  const tab = await openTab();
  expect([tab.tags.value[0], tab.selectedTag.value]).toEqual(["推荐", daily]);
  const { instance: videos } = VideoListManager;
  videos.data = [];
  onTestFinished(() => void (videos.data = []));
  const item = new VideoFeed();
  wordTab.pushed = item;
  tab.playPushed();
  expect([videos.currentVideo, videos.listShown]).toEqual([item, true]);
  expect([tab.selectedTag.value, tab.currentTag, tab.tagEnglish]).toEqual(["推荐", daily, "video"]);
});

test("a stay in a book is reported with its origin", async () => {
  const tab = await openTab();
  tab.jumpToTag("gone", { enterFrom: "book_list" });
  tab.jumpToTag(travel!);
  tab.doOnListShowEvent(false);
  tab.doOnListShowEvent(false);
  await expect.poll(() => reported("leave_channel")).toHaveLength(2);
  expect(reported("enter_channel")).toMatchObject([
    { enter_from: "daily_life", source: "feed" },
    { enter_from: "travel", source: "book_list" },
  ]);
  expect(reported("leave_channel")[1]).toMatchObject({ enter_from: "travel", source: "feed" });
});

test("a film that is no longer liked elsewhere is not liked here, either", async () => {
  const tab = await openPlannedTab();
  const [first, second] = tab.currentWordManager.data;
  Object.assign(first!, { liked: true, diggCount: 0 });
  Object.assign(second!, { liked: false, diggCount: 7 });
  tab.syncCancelUpvoteState([first!, second!]);
  expect([first!.liked, first!.diggCount, second!.diggCount]).toEqual([false, 0, 7]);
});
