import { beforeEach, expect, onTestFinished, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { learnerStore } from "@/common/util/learner";
import { buttonOf } from "@/main/testing_home";
import { startPlatform } from "@/toolkit/app";
import { Preferences } from "@/toolkit/preferences";
import { DialogRoute } from "@/toolkit/route";
import { showApp, type TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { WordTagsPage } from "@/word/container/word_tags_page";
import { FeedPlayers } from "@/word/manager/feed_players";
import { VideoListManager } from "@/word/manager/video_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import { VideoFeed } from "@/word/model/video_feed";
import { startWords, wordOf } from "@/word/testing_word_feed";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const books = "GET /qz_course/v1/word_pack";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
  await setOrUpdateStudyPlan({ bookId: 12, dailyCount: 10, pushTime: "" });
});

function showTab(): Promise<TestApp> {
  onTestFinished(() => {
    Object.assign(VideoListManager.instance, { data: [], currentIndex: 0, pageStatus: "loading" });
    FeedPlayers.clear();
  });
  return showApp(<WordTagsPage />, [pageRouteObserver, routeObserver]);
}

const textOf = ({ screen }: TestApp) => screen.innerText.replace(/\s+/g, "");

const choose = ({ screen }: TestApp, name: string) =>
  [...screen.querySelectorAll<HTMLElement>("[role=tab]")]
    .find(({ textContent }) => textContent === name)
    ?.click();

test("the counts of the day stand over a question, not over films", async () => {
  const app = await showTab();
  const counts = "今日完成0计划学习10集中复习";
  await expect.poll(() => textOf(app)).toContain(counts);
  choose(app, "推荐");
  await expect.poll(() => textOf(app)).not.toContain(counts);
  choose(app, "日常生活");
  await expect.poll(() => textOf(app)).toContain(counts);
  wordTab.current?.currentWordManager.showVideo();
  await expect.poll(() => textOf(app)).not.toContain(counts);
});

test("the notebook makes way for the film of a card that one comes back to", async () => {
  const app = await showTab();
  const feed = () => wordTab.current?.currentWordManager;
  await expect.poll(() => feed()?.currentWord).toBeDefined();
  wordTab.current?.mistakesButton?.showMistakesButton();
  const notebook = () => app.screen.querySelector("[aria-label=错词本]");
  await expect.poll(notebook).toBeTruthy();
  feed()?.scrollToNext();
  await expect.poll(() => feed()?.isVideoShow).toBe(true);
  choose(app, "推荐");
  await expect.poll(() => feed()?.pager).toBeUndefined();
  choose(app, "日常生活");
  await expect.poll(() => feed()?.pager).toBeDefined();
  expect(notebook()).toBeNull();
});

test("who is signed out right after the start leaves no card behind", async () => {
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  await setOrUpdateStudyPlan({ bookId: 12, dailyCount: 10, pushTime: "" });
  await showTab();
  const feed = () => wordTab.current!.currentWordManager;
  await expect.poll(() => feed().currentWord).toBeDefined();
  const { data } = feed();
  await account.logout();
  expect(feed().data).not.toBe(data);
});

test("the words rest under a dialog", async () => {
  const { navigator } = await showTab();
  const feed = () => wordTab.current?.currentWordManager;
  await expect.poll(() => feed()?.listShown).toBe(true);
  void navigator.push(new DialogRoute({ builder: () => "dialog" }));
  expect(feed()?.listShown).toBe(false);
  navigator.pop();
  expect(feed()?.listShown).toBe(true);
});

test("who leaves the app finds her word again", async () => {
  const app = await showTab();
  await startPlatform(() => app);
  const feed = () => wordTab.current!.currentWordManager;
  await expect.poll(() => feed().currentWord).toBeDefined();
  feed().scrollToNext();
  await expect.poll(() => feed().currentIndex).toBe(1);
  const word = wordOf(feed().currentItem);
  phone.lifecycle("inactive");
  const store = await learnerStore();
  await expect.poll(() => store.getString("key_last_video_feed") ?? "").toContain(word);
  app.close();
  phone.lifecycle("resumed");
  phone.network("none");
  await showTab();
  await expect.poll(() => wordOf(feed().currentItem)).toBe(word);
});

test("a video of a notification is followed by the others", async () => {
  const item = Object.assign(new VideoFeed(), { videoId: "feed-market" });
  wordTab.pushed = item;
  await showTab();
  const { instance: videos } = VideoListManager;
  await expect.poll(() => videos.data.length).toBeGreaterThan(1);
  expect([videos.currentVideo, videos.listShown]).toEqual([item, true]);
});

test("who taps a video and swipes on at once does not pause the next one", async () => {
  const app = await showTab();
  const { instance: videos } = VideoListManager;
  choose(app, "推荐");
  await expect.poll(() => videos.listShown && videos.data.length).toBeGreaterThan(1);
  const film = () => app.screen.querySelector<HTMLElement>("[aria-label=播放或暂停]");
  await expect.poll(film).toBeTruthy();
  film()?.click();
  videos.doOnListIndexChanged(1);
  await wait(400);
  expect(videos.paused).toBe(false);
});

test("books that did not come are asked for again", async () => {
  (await Preferences.instance()).remove("word_pack_tags");
  const recover = phone.respond(books, { status: 500 });
  const app = await showTab();
  const retry = "加载失败，点击重试";
  await expect.poll(() => textOf(app)).toBe(retry);
  recover();
  buttonOf(app.screen, retry).click();
  await expect.poll(() => textOf(app)).toContain("出国旅行");
});
