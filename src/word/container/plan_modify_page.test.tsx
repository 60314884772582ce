/*
 * Tests the page that changes a plan, opened over a real home screen and word tab on a simulated
 * phone. Each case prepares the stored plan or the service's answers, works the page through its
 * buttons and then compares the plan requests that were sent. A plan stored as preparation goes
 * through the same request, so it is the first in the list and the page's own save the second.
 */
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { wordTab } from "@/word/manager/word_tab";
import { WordTagsManager } from "@/word/manager/word_tags_manager";
import { book, startWords } from "@/word/testing_word_feed";
import { getTagId } from "@/word/util/word_books";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const planPath = "POST /qz_user/v1/update_plan";
const save = "好的，保存计划";
const travel = "出国旅行";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone, { isSignedIn: true });
});

const plans = () =>
  phone.requests.filter(({ path }) => path.endsWith("/update_plan")).map(({ body }) => body);

/**
 * Stores a plan as the learner's existing one, with a reminder at 07:30.
 */
const planOf = (dailyCount: number, tag: string) =>
  setOrUpdateStudyPlan({ bookId: getTagId(tag), dailyCount, pushTime: "07:30:00" });

/** Opens the page over a word tab that shows `book`. */
async function showPage() {
  const tab = new WordTagsManager();
  wordTab.current = tab;
  // The current tab is shared by the whole module, so it is removed again to keep it out of the
  // next test.
  onTestFinished(() => (wordTab.current = undefined));
  tab.start();
  // The record is loaded before the jump, so that the tab knows its books when it is asked to show
  // one.
  await tab.loadRecord(book);
  tab.jumpToTag(book);
  const app = await showHome();
  // Not awaited, because the test goes on while the page is open; the poll below waits until it
  // can be seen.
  void openPage(pages.PlanModifyPage({ enterFrom: "mine" }), { mayRepeat: true });
  await expect.poll(() => app.screen.textContent).toContain(save);
  return app;
}

/**
 * Changes the reminder through its dialog, and returns only when the choice is gone from the
 * screen, so that the next tap reaches the page.
 */
async function chooseReminder(screen: HTMLElement, choice: string) {
  // The button is found by its full text, label and value together, such as "每日提醒19:00", whatever
  // the value is now.
  const row = /每日提醒(\d\d:\d\d|已关闭)/.exec(screen.textContent)?.[0] ?? "";
  buttonOf(screen, row).click();
  await expect.poll(() => screen.textContent).toContain(choice);
  buttonOf(screen, choice).click();
  await expect.poll(() => screen.textContent).not.toContain(choice);
}

test("a plan is saved once, and closes its own page", async () => {
  // Holds back the answer to the save, so that the second tap surely falls within the first one.
  const release = phone.hold(planPath);
  const { screen } = await showPage();
  await expect.poll(() => screen.textContent).toContain("完成天数");
  await chooseReminder(screen, "不开提醒");
  buttonOf(screen, save).click();
  buttonOf(screen, save).click();
  await expect.poll(plans).toHaveLength(1);
  release();
  // The whole text is compared: only the home screen and the message are left, so one page was
  // closed and not the one below it too.
  await expect.poll(() => screen.textContent).toBe("home学习计划制定成功！");
  expect(plans()).toEqual([{ pkg_id: "12", daily_count: "10", push_time: "", disable_push: "2" }]);
});

test("an existing plan keeps its count when there is nothing to choose from", async () => {
  await planOf(20, book);
  phone.respond("GET /qz_user/v1/default_count", { status: 500 });
  const { screen } = await showPage();
  await expect.poll(() => screen.textContent).toContain("07:30");
  // A refused permission must not stop the save or drop the stored time.
  phone.answer("platform", "requestPermission", "denied");
  buttonOf(screen, save).click();
  await expect.poll(plans).toHaveLength(2);
  expect(plans()[1]).toMatchObject({ daily_count: "20", push_time: "07:30:00" });
});

test("who only changes the reminder keeps her count, whatever else is offered", async () => {
  await planOf(30, book);
  // Neither the default nor the list contains the stored 30, so a page that took its count from
  // the offer would save 5 or 10.
  const data = { total_cnt: 60, default_cnt: 5, count_list: [5, 10] };
  phone.respond("GET /qz_user/v1/default_count", { body: { code: 0, data } });
  const { screen } = await showPage();
  await expect.poll(() => screen.textContent).toContain("完成天数");
  await chooseReminder(screen, "不开提醒");
  buttonOf(screen, save).click();
  await expect.poll(plans).toHaveLength(2);
  expect(plans()[1]).toMatchObject({ daily_count: "30", disable_push: "2" });
});

// The count belongs to the book and is replaced on switching, while the reminder just switched off
// stays off, although the travel book's stored plan has one at 07:30.
test("another book comes with its own plan, but not with a reminder that is not wanted", async () => {
  await planOf(30, travel);
  const { screen } = await showPage();
  await expect.poll(() => screen.textContent).toContain("完成天数");
  await chooseReminder(screen, "不开提醒");
  buttonOf(screen, "更换词书").click();
  await expect.poll(() => screen.textContent).toContain("出国旅行实用词");
  buttonOf(screen, "出国旅行实用词63 词").click();
  await expect.poll(() => screen.textContent).not.toContain("词书库");
  // The wheel's value is read from its accessibility attribute. Waiting for 30 makes sure that the
  // new book's plan has arrived before it is saved.
  const wheel = () => screen.querySelector("[aria-label=每日单词]")?.ariaValueText;
  await expect.poll(wheel).toBe("30");
  buttonOf(screen, save).click();
  await expect.poll(plans).toHaveLength(2);
  const expected = { pkg_id: String(getTagId(travel)), daily_count: "30", disable_push: "2" };
  expect(plans()[1]).toMatchObject(expected);
});
