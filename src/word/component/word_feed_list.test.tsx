import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { PageRoute } from "@/toolkit/route";
import { nextFrame } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { WordFeedList } from "@/word/component/word_feed_list";
import { FeedPlayers } from "@/word/manager/feed_players";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { makeFeed, startWords, updateRecord, wordOf } from "@/word/testing_word_feed";
import { LearnType } from "@/word/util/word_answer_types";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const choicePath = "POST /qz_user/v1/word_choice";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

/** The cards of a book with a plan. The first word has no film, the second one has. */
async function showCards() {
  const feed = makeFeed();
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount: 10, pushTime: "" });
  await updateRecord(feed);
  return { feed, ...(await showFeed(feed)) };
}

async function showFeed(feed: WordListManager) {
  const { screen } = await showHome();
  const page = new PageRoute({ builder: () => <WordFeedList manager={feed} /> });
  void homeKey.context?.navigator.push(page);
  await expect.poll(() => feed.pager).toBeDefined();
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.currentWord).toBeDefined();
  const card = () => {
    const pages = [...screen.querySelectorAll<HTMLElement>(".pager.y > div > .fill")];
    const front = pages.find((each) => !each.inert);
    if (!front) throw new Error("There is no card");
    return front;
  };
  const text = () => card().innerText.replace(/\s+/g, "");
  const tap = (label: string) => buttonOf(card(), label).click();
  const choose = ({ right }: { right: boolean }) => {
    const { options = [], answer } = feed.currentWord ?? {};
    const option = options.find((each) => (each === answer) === right);
    const buttons = [...card().querySelectorAll<HTMLElement>("[role=button]")];
    buttons.find(({ textContent }) => textContent === `${option?.label}${option?.text}`)?.click();
  };
  return { screen, card, text, tap, choose };
}

const choices = () =>
  phone.requests
    .filter(({ path }) => path.endsWith("/word_choice"))
    .map(({ body }) => (body as { choice: string }).choice);

test("a wrong answer explains the word, a right one goes on and is explained when met again", async () => {
  const { feed, text, tap, choose } = await showCards();
  const word = wordOf(feed.currentItem);
  choose({ right: false });
  await nextFrame();
  choose({ right: true });
  expect(feed.pageScrollable).toBe(false);
  await expect.poll(text).toContain("含义");
  expect(feed.pageScrollable).toBe(true);
  expect(choices()).toHaveLength(1);
  tap("我懂了， 去做题");
  await expect.poll(text).toContain("已掌握，不再出现");
  choose({ right: true });
  await expect.poll(() => feed.currentIndex).toBe(1);
  expect(wordOf(feed.currentItem)).not.toBe(word);
  expect(feed.pageScrollable).toBe(true);
  feed.pager?.turnTo(0);
  await expect.poll(text).toContain("含义");
  expect(text()).not.toContain("已掌握，不再出现");
});

test("a double tap looks a word up, and does not turn back", async () => {
  const { card, text } = await showCards();
  // The page comes in from the side.
  await expect.poll(() => card().getBoundingClientRect().x).toBe(0);
  const time = vi.spyOn(Event.prototype, "timeStamp", "get");
  onTestFinished(() => time.mockRestore());
  const tapAfter = (pause: number, label: string) => {
    time.mockReturnValue(1000 + pause);
    const button = buttonOf(card(), label);
    const { x, y } = button.getBoundingClientRect();
    const place = { clientX: x + 20, clientY: y + 10, detail: 1, bubbles: true };
    button.dispatchEvent(new MouseEvent("click", place));
  };
  tapAfter(0, "不认识？ 看例句");
  await expect.poll(text).toContain("含义");
  tapAfter(200, "我懂了， 去做题");
  await nextFrame();
  expect(text()).toContain("含义");
  tapAfter(700, "我懂了， 去做题");
  await expect.poll(text).toContain("已掌握，不再出现");
});

test("words that did not come are asked for again without a tap", async () => {
  let asked = 0;
  phone.respond("GET /api/feed/mirelo_word/v1/", (_, real) =>
    asked++ === 0 ? { status: 500 } : real(),
  );
  const { text } = await showCards();
  expect(text()).toContain("已掌握，不再出现");
});

test("a late reply does not turn the page of who is there again", async () => {
  const { feed, text, choose } = await showCards();
  const held = new Completer();
  phone.respond(choicePath, async (_, real) => {
    await held.promise;
    return real();
  });
  choose({ right: true });
  await expect.poll(() => feed.currentIndex).toBe(1);
  feed.pager?.turnTo(0);
  await expect.poll(text).toContain("含义");
  held.complete();
  await expect.poll(() => feed.wordCounter.count1).toBe(1);
  await wait(500);
  expect(feed.currentIndex).toBe(0);
});

test("a card that goes while its answer is shown can be answered when it is back", async () => {
  const { feed, choose } = await showCards();
  // Without an answer it would be sent again, into the next test.
  onTestFinished(phone.hold(choicePath));
  choose({ right: false });
  expect(feed.pageScrollable).toBe(false);
  homeKey.context?.navigator.pop();
  await expect.poll(() => feed.pager).toBeUndefined();
  expect(feed.pageScrollable).toBe(true);
  expect(feed.currentWord?.selectedOption).toBeUndefined();
});

test("the last word of a list can be answered and left", async () => {
  const { feed: book } = await showCards();
  const list = makeFeed({ learnType: LearnType.learning });
  const items = book.data.filter(({ videoId }) => !videoId).slice(0, 2);
  list.wordRecordListManager = { items, currentIndex: 0, refresh: () => {} };
  list.currentIndex = 1;
  const { text, choose } = await showFeed(list);
  choose({ right: true });
  await expect.poll(text).toContain("含义");
  expect(list.pageScrollable).toBe(true);
});

test("a daily word in a book without a plan can be answered and left", async () => {
  const { feed: book } = await showCards();
  const [item] = book.data;
  item!.wordItem!.videoFrom = "daily_word_push";
  const feed = makeFeed();
  feed.put(feed.studyPlanItem);
  feed.put(item!);
  feed.currentIndex = 1;
  const { text, choose } = await showFeed(feed);
  choose({ right: true });
  await expect.poll(text).toContain("含义");
  expect(feed.pageScrollable).toBe(true);
  feed.pager?.turnTo(0);
  await expect.poll(text).toContain("学习计划");
});

test("who knows a word is asked once whether she is sure, and can take it back", async () => {
  const { feed, screen, text, tap } = await showCards();
  tap("已掌握，不再出现");
  tap("已掌握，不再出现");
  await expect.poll(() => screen.innerText).toContain("此单词不再出现");
  buttonOf(screen, "我手滑了").click();
  await expect.poll(() => screen.innerText).not.toContain("此单词不再出现");
  expect(choices()).toEqual([]);
  tap("已掌握，不再出现");
  await expect.poll(() => feed.currentIndex).toBe(1);
  feed.pager?.turnTo(0);
  await expect.poll(text).toContain("被标记为「已掌握」");
  tap("撤销");
  await expect.poll(text).toContain("已掌握，不再出现");
  await expect.poll(choices).toEqual(expect.arrayContaining(["99", "98"]));
});

test("a film plays as soon as its card comes, and leads back to the question", async () => {
  const { feed, card, text, tap } = await showCards();
  await expect.poll(() => document.querySelectorAll("video").length).toBeGreaterThan(0);
  feed.scrollToNext();
  await expect.poll(() => card().querySelector("video")?.paused).toBe(false);
  tap("播放或暂停");
  await expect.poll(() => card().querySelector("video")?.paused).toBe(true);
  // The way back comes slowly.
  await expect
    .poll(() => {
      if (text().includes("我懂了")) tap("我懂了， 去做题");
      return text();
    })
    .toContain("已掌握，不再出现");
});

test("who taps a film and swipes on at once does not pause what comes next", async () => {
  const { feed, card, tap } = await showCards();
  feed.scrollToNext();
  await expect.poll(() => card().querySelector("video")?.paused).toBe(false);
  tap("播放或暂停");
  feed.doOnListIndexChanged(feed.currentIndex + 1);
  await wait(400);
  expect(feed.paused).toBe(false);
});

test("a film that is gone can be reported, and says so when that fails", async () => {
  const { feed, screen, text, tap } = await showCards();
  const item = feed.data[1]!;
  item.videoId = "gone";
  FeedPlayers.remove(item);
  const takeBack = phone.respond("POST /qz_user/v1/unmatch_word_video", { status: 500 });
  feed.scrollToNext();
  await expect.poll(text).toContain("视频不见了，反馈一下");
  tap("视频不见了，反馈一下");
  await expect.poll(() => screen.innerText).toContain("反馈失败，请重试");
  takeBack();
  tap("视频不见了，反馈一下");
  await expect.poll(() => screen.innerText).toContain("反馈成功");
  await expect.poll(text).toContain("已掌握，不再出现");
});
