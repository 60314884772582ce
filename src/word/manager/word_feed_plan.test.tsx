/*
 * Runs the plan of a feed against a simulated phone and service: how a plan is offered, saved and
 * recovered, how its completion is shown, and how its time becomes a calendar reminder. Tests set
 * up a record or a plan for a signed-in learner, show the feed or call plan.change, and then read
 * the feed's data, the requests in plans() or the calendar entries. What arrives in its own time
 * is awaited with expect.poll; a plain expect marks what must already hold.
 */
import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ask, get } from "@/common/util/http_util";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { addWantedReminder } from "@/word/manager/plan_reminder";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { giveRecord } from "@/word/manager/word_tab_records";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import {
  book,
  learnWords,
  makeFeed,
  startWords,
  updateRecord,
  wordOf,
} from "@/word/testing_word_feed";
import { LearnType } from "@/word/util/word_answer_types";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";
import { calendarEntries } from "../../../demo/phone/calendar";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const planPath = "POST /qz_user/v1/update_plan";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone, { isSignedIn: true });
});

const plans = () =>
  phone.requests.filter(({ path }) => path.endsWith("/update_plan")).map(({ body }) => body);

const recordOf = (fields: Partial<WordLearningRecord>) =>
  Object.assign(new WordLearningRecord(), { pkgTitle: book, ...fields });

async function balance() {
  const reply = await ask(get, "/qz_pay/v1/balance");
  return (reply as { data: { scholarship: number } }).data;
}

test("in the first run the learner is offered a plan, and words follow it", async () => {
  const feed = makeFeed();
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.data).toEqual([feed.studyPlanItem]);
  // Loading more brings no words while the offer is unanswered: the loader stops when
  // plan.prepare() gives false.
  await feed.loadMore();
  expect(feed.data).toEqual([feed.studyPlanItem]);
  await feed.plan.change(20, undefined);
  expect(plans()).toEqual([{ pkg_id: "12", daily_count: "20", push_time: "", disable_push: "2" }]);
  await expect.poll(() => wordOf(feed.currentItem)).toBe("breakfast");
  expect(feed.wordCounter).toMatchObject({ count1: 0, count2: 20 });
});

test("a plan made on another phone takes the place of the card that offers one", async () => {
  const feed = makeFeed();
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.data).toEqual([feed.studyPlanItem]);
  giveRecord(feed, recordOf({ dailyCount: 30, pushTime: "07:30" }));
  await expect.poll(() => wordOf(feed.currentItem)).toBe("breakfast");
  // The plan came with the record, so this phone has none to save.
  expect(plans()).toEqual([]);
});

test("later a plan is made without asking; when that fails, trying again makes it", async () => {
  const feed = makeFeed();
  feed.planCardMode = 1;
  // The first attempt gets a 500 and the second comes with reload() after recover(), which makes
  // the two equal requests below.
  const recover = phone.respond(planPath, { status: 500 });
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("error");
  recover();
  feed.reload();
  await expect.poll(() => wordOf(feed.currentItem)).toBe("breakfast");
  expect(plans()).toEqual(
    Array(2).fill({ pkg_id: "12", daily_count: "10", push_time: "", disable_push: "1" }),
  );
});

test("a plan that was saved shows, although the service says that it failed", async () => {
  const feed = makeFeed();
  phone.respond(planPath, async (_, real) => {
    // This lets the service save the plan; just the reply is replaced by a failure.
    await real();
    return { status: 504 };
  });
  expect(await feed.plan.change(20, undefined)).toBe(false);
  await expect.poll(() => feed.learningRecord.dailyCount).toBe(20);
});

test("a plan that the learner before has saved does not become the next one's", async () => {
  const held = new Completer();
  phone.respond(planPath, async (_, real) => {
    const reply = await real();
    // The service has saved the plan by now; holding the reply leaves room for the logout in
    // between.
    await held.promise;
    return reply;
  });
  const feed = makeFeed();
  const saved = feed.plan.change(20, undefined);
  await expect.poll(plans).toHaveLength(1);
  await UserAccountManager.instance.logout();
  held.complete();
  await saved;
  expect(feed.learningRecord.dailyCount).toBe(0);
});

test("without a network there is an error until the learner's progress is known", async () => {
  const feed = makeFeed();
  // Sent straight to the service, so the feed does not know of this plan before it asks.
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount: 30, pushTime: "" });
  phone.network("none");
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("error");
  phone.network("wifi");
  feed.reload();
  await expect.poll(() => feed.pageStatus).toBe("success");
  expect(feed.learningRecord.dailyCount).toBe(30);
});

test("a finished plan is celebrated once, also after a start of the app, and words go on", async () => {
  const feed = makeFeed();
  await setOrUpdateStudyPlan({ bookId: feed.bookId, dailyCount: 5, pushTime: "" });
  await updateRecord(feed);
  const { scholarship: before } = await balance();
  feed.doOnListShowEvent(true);
  await expect.poll(() => feed.pageStatus).toBe("success");
  // Five words fulfil the daily count of 5, and the finish page is then the current item instead
  // of a sixth word.
  const learnt = await learnWords(feed, 5);
  const page = feed.currentItem as PlanFinishData;
  expect(page).toMatchObject({ times: 1, todayCount: 5, buttonText: ["继续学习", "复习一下"] });
  expect([feed.pageScrollable, feed.currentRound]).toEqual([false, 1]);
  expect((await balance()).scholarship).toBe(before + page.redPackets![0]!.amount!);

  // A second feed stands for the next start of the app: it is given the record but has to get the
  // page from what was kept.
  const next = makeFeed();
  next.learningRecord = feed.learningRecord;
  next.doOnListShowEvent(true);
  await next.plan.restoreFinishPage();
  // Words must lie behind the page, so that one can follow when it is removed.
  await expect.poll(() => next.data.length).toBeGreaterThan(2);
  expect(next.currentItem).toMatchObject({ fromCache: true, times: 1 });
  next.plan.removeFinishPage();
  expect([next.pageScrollable, next.currentRound]).toEqual([true, 2]);
  expect(learnt).not.toContain(wordOf(next.currentItem));
  // Once removed, the page is no longer kept, so a further restore adds nothing.
  await next.plan.restoreFinishPage();
  expect(next.data.some((item) => item instanceof PlanFinishData)).toBe(false);
});

test("a round whose end is heard of late takes no words of the next one", () => {
  const feed = makeFeed({ learnType: LearnType.review });
  feed.data.push(new VideoFeed(), new VideoFeed(), new VideoFeed());
  feed.currentRound = 2;
  // Round 1 is not the current round 2, so all three cards stay; the end of round 2 leaves one.
  feed.plan.endReviewRound({ newReview: { roundsCnt: 1 } });
  expect(feed.data).toHaveLength(3);
  feed.plan.endReviewRound({ newReview: { roundsCnt: 2 } });
  expect(feed.data).toHaveLength(1);
});

test("who opens a book whose plan has a time is offered a reminder, and may refuse", async () => {
  const { screen } = await showHome();
  const feed = makeFeed();
  feed.learningRecord = recordOf({ dailyCount: 10, pushTime: "19:00" });
  feed.doOnListShowEvent(true);
  await expect.poll(() => screen.textContent).toContain("到点就提醒你");
  buttonOf(screen, "关闭").click();
  const reported = () =>
    phone.calls
      .map(({ args }) => (args as { event?: string } | null)?.event)
      .filter((event) => event?.startsWith("add_calendar"));
  await expect.poll(reported).toEqual(["add_calendar_show", "add_calendar_close"]);
  expect(calendarEntries()).toEqual({});
});

test("who wants no reminder for one book keeps that of another", async () => {
  await showHome();
  // Permission is given beforehand, so no system question holds up the changes.
  phone.answer("platform", "permissionStatus", "granted");
  const [feed, other] = [
    makeFeed(),
    new WordListManager("出国旅行", { wordCounter: new WordCounter() }),
  ];
  await feed.plan.change(20, "19:00");
  expect(Object.values(calendarEntries())).toHaveLength(1);
  // No time for this book means no reminder for it, and the 19:00 entry of the first stays.
  await other.plan.change(20, undefined);
  expect(Object.values(calendarEntries())).toHaveLength(1);
  await other.plan.change(20, "20:00");
  // Takes away the 19:00 entry but not the one for 20:00, which goes with the last change.
  await feed.plan.change(20, undefined);
  expect(Object.values(calendarEntries())).toHaveLength(1);
  await other.plan.change(20, undefined);
  expect(calendarEntries()).toEqual({});
});

test("the calendar reminds of a plan, moves with its time, and a refusal can be taken back", async () => {
  const { screen } = await showHome();
  const feed = makeFeed();
  feed.learningRecord = recordOf({});
  // Searches the whole document rather than the app's screen, because the buttons it taps belong
  // to the phone.
  const tapPhone = async (text: string) => {
    const find = () =>
      [...document.querySelectorAll("button")].find((button) => button.textContent === text);
    await expect.poll(find).toBeTruthy();
    find()!.click();
  };
  const times = () =>
    Object.values(calendarEntries()).map(({ start, end }) => [
      new Date(start).toTimeString().slice(0, 5),
      end - start,
    ]);

  // Not awaited yet: the change is still waiting for an answer to the permission question, which
  // the tap below gives.
  const first = feed.plan.change(20, "23:58");
  await tapPhone("不允许");
  await first;
  expect(times()).toEqual([]);

  const second = feed.plan.change(20, "23:58");
  await expect.poll(() => buttonOf(screen, "添加到日历")).toBeTruthy();
  buttonOf(screen, "添加到日历").click();
  await expect.poll(() => document.querySelector(".phone-system-page input")).toBeTruthy();
  document.querySelector<HTMLInputElement>(".phone-system-page input")!.click();
  // The system may end the app here.
  await addWantedReminder();
  // 300,000 ms are five minutes, so the entry runs from 23:58 to 00:03 on the next day. It must
  // not be there twice when the change itself goes on below.
  expect(times()).toEqual([["23:58", 300_000]]);
  await tapPhone("返回 Mirelo英语");
  await second;
  expect(times()).toEqual([["23:58", 300_000]]);

  await feed.plan.change(20, "07:30");
  expect(times()).toEqual([["07:30", 300_000]]);
  const [entry] = Object.values(calendarEntries());
  // Later in the day than 07:30, today's time has passed, so the entry has to begin on another
  // day.
  expect(entry!.start).toBeGreaterThan(Date.now());
  await feed.plan.change(20, "soon");
  // Four changes made four requests, the one with "soon" included; index 2 is the change to 07:30,
  // sent with seconds.
  expect(plans()).toHaveLength(4);
  expect(plans().at(2)).toMatchObject({ push_time: "07:30:00", disable_push: "1" });

  await UserAccountManager.instance.logout();
  await feed.plan.change(20, "21:00");
  // The 07:30 entry belongs to the learner before, so after the logout it neither moves with the
  // new plan nor goes when that plan drops its time.
  expect(times().map(([time]) => time)).toEqual(["07:30", "21:00"]);
  await feed.plan.change(20, undefined);
  expect(times().map(([time]) => time)).toEqual(["07:30"]);
});
