/*
 * Shows the plan board to a signed-in learner on a simulated phone and follows its text through
 * changes of book, plan, learner, day and network. `answer` fixes the reply to the record request,
 * and where a test doesn't use it the phone's own reply stands. `changeBook` and the posted
 * notifications make a board that is already on screen load again.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { learnerId, setLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { startPlatform } from "@/toolkit/app";
import { Completer } from "@/toolkit/completer";
import { showApp } from "@/toolkit/testing";
import { PlanProgressBoard } from "@/word/component/plan_progress_board";
import { wordTab } from "@/word/manager/word_tab";
import { makeFeed, startWords } from "@/word/testing_word_feed";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const recordPath = "GET /qz_user/v1/learn_record";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone, { isSignedIn: true });
  makeFeed();
});

/**
 * The tag has to be set before the notice goes out, since the board reads it when it starts to
 * load.
 */
const changeBook = (currentTag: string) => {
  Object.assign(wordTab.current!, { currentTag });
  NotificationCenter.instance.postNotificationWithName("updateLearningRecord");
};

const answer = (values: object) => {
  // The values come last, so a test can override the book as well. One record is enough, as the
  // board takes the first.
  const records = [{ pkg_id: 12, pkg_title: "日常生活", ...values }];
  phone.respond(recordPath, { body: { code: 0, data: { records } } });
};

test("the board keeps to the book on screen when the former one's record comes late", async () => {
  const held = new Completer();
  const arrived = new Completer();
  // Fetches the real reply at once but keeps it back until `held` is completed, which makes the
  // first book's record arrive after the second's.
  const release = phone.respond(recordPath, async (_, real) => {
    const reply = await real();
    await held.promise;
    arrived.complete();
    return reply;
  });
  const { screen } = await showApp(<PlanProgressBoard onTap={() => {}} />);
  // The first request must have left before `release`, or it would be answered without delay and
  // nothing would come late.
  await expect.poll(() => phone.requests.length).toBeGreaterThan(0);
  release();
  changeBook("出国旅行");
  await expect.poll(() => screen.textContent).toContain("出国旅行：还没定计划");
  held.complete();
  await arrived.promise;
  // The late record has been taken or left before this one comes.
  await getLearningRecord(LearningRecordType.all);
  expect(screen.textContent).toContain("出国旅行");
});

test("the board shows a plan as soon as it is saved, and nothing of it to the next learner", async () => {
  const feed = makeFeed();
  const { screen } = await showApp(<PlanProgressBoard onTap={() => {}} />);
  await expect.poll(() => screen.textContent).toContain("还没定计划");
  await feed.plan.change(20, undefined);
  await expect.poll(() => screen.textContent).toContain("每日计划背20个");
  // With the network cut, no new record can replace the old one, so the book's name has to vanish
  // because of the logout itself.
  phone.network("none");
  await UserAccountManager.instance.logout();
  await expect.poll(() => screen.textContent).not.toContain("日常生活");
});

// The rows walk through the button rules. No plan and unknown words left offer two buttons; no
// plan with 60 of 60 known leads to other books. With a plan, equal learnt and known counts leave
// one button, while 9 against 2 adds the review. A finished plan shows the share buttons instead.
test.each([
  [{ total_cnt: 60 }, "马上学习制定学习计划"],
  [{ total_cnt: 60, has_known_cnt: 60, has_learnt_cnt: 60 }, "继续学习其他词书"],
  [{ total_cnt: 60, daily_count: 5 }, "马上学习"],
  [{ total_cnt: 60, daily_count: 5, has_learnt_cnt: 9, has_known_cnt: 2 }, "马上学习复习一下"],
  [{ total_cnt: 60, daily_count: 5, has_finish_plan: true }, "微信好友朋友圈QQ好友QQ空间"],
])("the board of %o ends with %s", async (record, end) => {
  answer(record);
  const { screen } = await showApp(<PlanProgressBoard onTap={() => {}} />);
  const text = () => screen.textContent.replace(/.*(累计完成|坚持天数\d+(修改计划)?)/, "");
  // The pattern cuts everything up to the last figure's label, or up to the days and their pill,
  // so what is compared is the text of the buttons.
  await expect.poll(text).toBe(end);
});

test("without a network the board tells what was known, but not of another day", async () => {
  answer({ total_cnt: 60, has_learnt_cnt: 9, today_learnt_cnt: 5, has_finish_plan: true });
  const app = await showApp(<PlanProgressBoard onTap={() => {}} />);
  const { screen } = app;
  await startPlatform(() => app);
  await expect.poll(() => screen.textContent).toContain("恭喜完成今日学习计划");
  const id = await learnerId();
  phone.network("none");
  // Only `Date` is replaced. Real timers go on, which the polling needs, while the clock stands a
  // day ahead.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 24 * 3600 * 1000 });
  onTestFinished(() => void vi.useRealTimers());
  // Leaving and coming back makes the board look again, now on the next day.
  phone.lifecycle("paused");
  phone.lifecycle("resumed");
  // Today's 5 words fall back to 0, but the 9 of 60 are kept, as they don't belong to a day.
  await expect.poll(() => screen.textContent).toContain("0今日完成9/60累计完成");
  expect(screen.textContent).not.toContain("恭喜");
  // Another learner gets dashes instead of the first one's figures, which are back as soon as the
  // first learner is.
  setLearner("bella");
  await expect.poll(() => screen.textContent).toContain("坚持天数--今日完成-累计完成马上学习");
  setLearner(id);
  await expect.poll(() => screen.textContent).toContain("0今日完成9/60累计完成");
});

test("the ring fills with every step that the learner has made", async () => {
  // `total_days` must be above 0, because the board keeps the ring empty for a learner without a
  // day.
  const record = { total_cnt: 60, total_days: 3 };
  answer({ ...record, has_learnt_cnt: 45 });
  const { screen } = await showApp(<PlanProgressBoard onTap={() => {}} />);
  const filled = () => {
    const arc = screen.querySelector<SVGPathElement>("svg g path");
    return Math.round((arc?.getTotalLength() ?? 0) / 10);
  };
  // The full arc is about 326 long: radius 70 times a sweep of 4.65. 45 of 60 words make 244,
  // which rounds to 24 tens, and the whole book gives 33.
  await expect.poll(filled).toBe(24);
  answer({ ...record, has_learnt_cnt: 60 });
  NotificationCenter.instance.postNotificationWithName("updateLearningRecord");
  await expect.poll(filled).toBe(33);
});
