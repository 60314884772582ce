import { beforeEach, expect, test } from "vitest";
import { applogChannel } from "@/channels/applog";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { startPlatform } from "@/toolkit/app";
import { showApp } from "@/toolkit/testing";
import { WordReviewPage } from "@/word/container/word_review_page";
import { book, learnWords, makeFeed, startWords, updateRecord } from "@/word/testing_word_feed";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

async function openReview(wordCount: number) {
  const feed = makeFeed();
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount: 10, pushTime: "" });
  await updateRecord(feed);
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("success");
  await learnWords(feed, wordCount);
  feed.doOnListShowEvent(false);
  const app = await showApp(<WordReviewPage tag={book} />, [pageRouteObserver, routeObserver]);
  await startPlatform(() => app);
  const text = () => app.screen.innerText.replace(/\s+/g, "");
  return { ...app, text };
}

const reported = () =>
  phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => event.endsWith("word_review") || event === "review_question_type")
    .map(({ event, extJsonStr }) => [event, JSON.parse(extJsonStr).question_type ?? book]);

const typeOf = (screen: HTMLElement, name: string) =>
  [...screen.querySelectorAll<HTMLElement>("[role=radio]")].find(
    ({ textContent }) => textContent === name,
  );

test("the review goes on where it is when another type of question is chosen", async () => {
  const { screen, text } = await openReview(3);
  await expect.poll(text).toContain("第1轮复习");
  await expect.poll(text).toContain("复习完成0本轮复习3");
  typeOf(screen, "单词")?.click();
  await expect.poll(() => typeOf(screen, "单词")?.ariaChecked).toBe("true");
  typeOf(screen, "单词")?.click();
  expect(reported().filter(([event]) => event === "review_question_type")).toHaveLength(2);
  expect(text()).toContain("复习完成0本轮复习3");
  const before = phone.requests.length;
  [...screen.querySelectorAll<HTMLElement>(".pager [role=button]")]
    .find((button) => !button.closest("[inert]") && button.innerText.startsWith("A"))
    ?.click();
  await expect
    .poll(() => phone.requests.slice(before).find(({ path }) => path.endsWith("word_choice")))
    .toMatchObject({ body: { scene: "0", exercise_type: "1", manual_exercise: "1" } });
});

test("the chosen type of question stays in sight while a word is looked up", async () => {
  const { screen } = await openReview(1);
  await expect.poll(() => typeOf(screen, "例句")).toBeDefined();
  typeOf(screen, "例句")?.click();
  const place = () => typeOf(screen, "例句")?.parentElement?.scrollLeft;
  await expect.poll(place).toBeGreaterThan(0);
  const chosen = place();
  const tap = async (label: RegExp) => {
    const find = () =>
      [...screen.querySelectorAll<HTMLElement>(".pager [role=button]")].find(
        (button) => !button.closest("[inert]") && label.test(button.innerText),
      );
    await expect.poll(find).toBeDefined();
    // A card that has just been turned is not turned back at once.
    const press = () => {
      const button = find();
      button?.click();
      return button;
    };
    await expect.poll(press).toBeUndefined();
  };
  await tap(/不认识/);
  await tap(/我懂了/);
  await tap(/不认识/);
  expect(place()).toBe(chosen);
});

test("a stay is reported from coming to leaving, also to another app", async () => {
  const { close } = await openReview(1);
  phone.lifecycle("inactive");
  phone.lifecycle("paused");
  phone.lifecycle("resumed");
  await expect.poll(reported).toHaveLength(4);
  close();
  await expect.poll(reported).toEqual([
    ["enter_word_review", book],
    ["review_question_type", "recommend"],
    ["leave_word_review", book],
    ["enter_word_review", book],
    ["leave_word_review", book],
  ]);
});

test("without words to review there is a way back to learning", async () => {
  const { text } = await openReview(0);
  await expect.poll(text).toContain("还没有待复习的单词，先去学习吧");
  expect(text()).not.toContain("本轮复习");
});

test("a review that could not be had without a network comes with it", async () => {
  const recover = phone.respond("GET /qz_user/v1/review", { status: 500 });
  const { text } = await openReview(1);
  await expect.poll(text).toContain("加载失败，点击重试");
  phone.network("none");
  recover();
  phone.network("wifi");
  await expect.poll(text).toContain("复习完成0本轮复习1");
});
