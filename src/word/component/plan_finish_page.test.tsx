/*
 * Mounts the finish page on a simulated phone, taps its buttons and reads its text. Before each
 * test a new phone is started and the word feature on top of it. `show` takes data as it was made,
 * while `restored` sends it through a JSON string first, so the two stand for a page just earned
 * and one kept from an earlier start.
 */
import { beforeEach, expect, test } from "vitest";
import { buttonOf } from "@/main/testing_home";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { PlanFinishPage } from "@/word/component/plan_finish_page";
import { wordTab } from "@/word/manager/word_tab";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { PlanRedPacket } from "@/word/model/plan_red_packet";
import { makeFeed, startWords } from "@/word/testing_word_feed";
import { LearnType } from "@/word/util/word_answer_types";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

const finish = { days: 12, times: 1, totalLearntCount: 6, bookWordCount: 60 };

const show = (data: PlanFinishData, feed = makeFeed()) =>
  showApp(<PlanFinishPage planFinishData={data} wordListManager={feed} />);

/**
 * Functions have no place in JSON, so what comes back has no button callback and the page must
 * fall back on its own rules.
 */
const restored = (values: ConstructorParameters<typeof PlanFinishData>[0]) =>
  PlanFinishData.fromJsonString(new PlanFinishData({ ...finish, ...values }).toJsonString());

test("today is counted in once the red packet is opened", async () => {
  const redPackets = [new PlanRedPacket({ type: 4, amount: 30, extra_diff: 3 }, 12)];
  const { screen } = await show(new PlanFinishData({ ...finish, redPackets }));
  // The data says 12, yet 11 is shown while the packet is closed, because the counter waits for
  // the bonus to finish.
  expect(screen.textContent).toContain("坚持天数11");
  buttonOf(screen, "拆红包").click();
  await expect.poll(() => screen.textContent).toContain("坚持天数12");
  // 12 days are two past a multiple of five, so 5 - 12 % 5 leaves 3.
  expect(screen.textContent).toContain("再坚持3天会有额外红包");
});

test("a red packet that was opened is not there again for who comes back", async () => {
  const packet = (type: number) => new PlanRedPacket({ type, amount: 30 }, 5);
  const data = new PlanFinishData({ ...finish, redPackets: [packet(4), packet(6)] });
  const first = await show(data);
  buttonOf(first.screen, "拆红包").click();
  first.close();
  // The same data object is used again. The tap raised its `openedPackets` to 1, so the new page
  // slices two packets down to one.
  const second = await show(data);
  expect(second.screen.querySelectorAll("[aria-label='拆红包']")).toHaveLength(1);
});

test("days are shown as they are where nothing is celebrated", async () => {
  expect((await show(restored({}))).screen.textContent).toContain("坚持天数12");
  const empty = new PlanFinishData({ ...finish, bookWordCount: 0 });
  expect((await show(empty)).screen.textContent).toContain("坚持天数12");
});

test("the buttons of a page from the last start still lead on", async () => {
  const feed = makeFeed();
  const done: string[] = [];
  // The feed handed to the page has to be this one, since the page calls `removeFinishPage` on the
  // feed in its props.
  feed.plan.removeFinishPage = () => done.push("go on");
  wordTab.current!.gotoReviewPage = () => done.push("review");
  const press = async (buttonText: string[], text: string, learnType = LearnType.learning) =>
    buttonOf((await show(restored({ buttonText, learnType }), feed)).screen, text).click();
  await press(["继续学习", "复习一下"], "继续学习");
  await press(["继续学习", "复习一下"], "复习一下");
  await press(["复习一下"], "复习一下");
  await press(["继续复习"], "继续复习", LearnType.review);
  // Of two buttons the first goes on and the last reviews. A lone button reviews after learning
  // but goes on after a review.
  expect(done).toEqual(["go on", "review", "review", "go on"]);
});

test("the page tells the scholarship of now, not that of the day when it was kept", async () => {
  // 2005 is shown as 20.05, so the kept sum of 100 can't be mistaken for it.
  const body = { code: 0, data: { balance: 0, scholarship: 2005 } };
  phone.respond("GET /qz_pay/v1/balance", { body });
  const { screen } = await show(restored({ totalScholarship: 100 }));
  await expect.poll(() => screen.textContent).toContain("20.05奖学金");
});

test("a sum that came with the last answer stays while the service is silent", async () => {
  await startWords(phone, { isSignedIn: true });
  let requests = 0;
  phone.respond("GET /qz_pay/v1/balance", () => {
    requests++;
    return { status: 504 };
  });
  const { screen } = await show(new PlanFinishData({ ...finish, totalScholarship: 2005 }));
  // Without this wait the check below could pass before the service was even asked. The extra 100
  // ms leave time for the failed reply to be handled.
  await expect.poll(() => requests).toBeGreaterThan(0);
  await wait(100);
  expect(screen.textContent).toContain("20.05奖学金");
});
