/*
 * Runs ChatPlanManager against a demo phone whose answers for the study plan route are scripted in
 * the tests, and checks what the manager then holds, sends and tells the learner. Before each test
 * anna signs in on a phone that was reset, and `plan` is her manager. Tests call `respond` again
 * for the same route to change the answer between two loads. Some work goes on unawaited, hence
 * the polling.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { showSetPlanDialog } from "@/chat/component/plan/plan_dialog";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { nobody, setLearner } from "@/common/util/learner";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { nextFrame } from "@/toolkit/testing";
import type { Phone } from "../../../demo/phone/host";
import { startPhone } from "../../../demo/phone/phone";

const route = "/qz_study/v1/study_plan";
const own = { areaCode: "+86", phoneNum: "13800138000", authCode: "1234" };
const day = 24 * 3_600_000;
let phone: Phone;
let plan: ChatPlanManager;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // Passing through nobody makes anna's sign-in a change of learner, even if the test before ended
  // with her.
  sign(nobody);
  sign("anna");
});

/** Who comes back finds what the phone has kept, as after a start of the app. */
function sign(learner: string): void {
  setLearner(learner);
  plan = ChatPlanManager.instance;
}

/**
 * The reward follows from the counts: answer(4, 4) has it taken, answer(8, 2) does not.
 */
const answer = (chat_count: number, today_cnt = 0) => {
  const study_progress = { today_cnt, has_acquired_red_packet: today_cnt >= chat_count };
  return { body: { code: 0, data: { study_plan: { chat_count }, study_progress } } };
};

test("a plan that was saved is not undone by an answer from before", async () => {
  await showHome();
  const held = new Completer();
  let asked = 0;
  phone.respond(`GET ${route}`, async () => {
    if (++asked > 1) return answer(8, 2);
    await held.promise;
    return answer(3, 2);
  });
  const loading = plan.getStudyPlan();
  // The first request has to be out before the save. `getStudyPlan` notes `saves` just before it
  // asks, so a save that came earlier would not make the held answer stale.
  await expect.poll(() => asked).toBe(1);
  await plan.setStudyPlan({ planCount: 8, pushTime: "7:05" });
  expect([plan.chatCount, plan.pushTime]).toEqual([8, "7:05"]);
  held.complete();
  await loading;
  // The held answer of 3 is dropped because `saves` has changed, and a second load brings 8. The 2
  // calls of today come from that load, as saving a plan sets no progress.
  expect([plan.chatCount, plan.todayCount]).toEqual([8, 2]);
});

test("without the service her plan holds, but not what she had done the day before", async () => {
  const state = () => [plan.chatCount, plan.todayCount, plan.hasAcquiredRedPacket];
  phone.respond(`GET ${route}`, answer(4, 4));
  await plan.getStudyPlan();
  // An answer without `study_progress` leaves the known progress alone, so 4 calls and the reward
  // stay.
  phone.respond(`GET ${route}`, { body: { code: 0, data: { study_plan: { chat_count: 4 } } } });
  await plan.getStudyPlan();
  expect(state()).toEqual([4, 4, true]);
  phone.respond(`GET ${route}`, { status: 500, body: {} });
  sign("bella");
  await plan.getStudyPlan();
  expect(state()).toEqual([0, 0, false]);
  // The service still fails, so anna's 4, 4 and true can only come from what `keep` wrote down;
  // bella had nothing to restore.
  sign("anna");
  await plan.getStudyPlan();
  expect(state()).toEqual([4, 4, true]);
  // Only Date is faked, so the pauses between the tries still pass in real time. `lookAtDay`
  // clears the progress before the service is asked, and the count of 4 stays.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + day });
  onTestFinished(() => void vi.useRealTimers());
  await plan.getStudyPlan();
  expect(state()).toEqual([4, 0, false]);
});

test("a plan is made only for a learner of whom the service says that she has none", async () => {
  sign("carla");
  const saved: unknown[] = [];
  phone.respond(`POST ${route}`, ({ body }) => {
    saved.push((body as { chat_count: string }).chat_count);
    return { body: { code: 0 } };
  });
  // A default count without any `study_plan` is no word that she has none: `readPlan` rejects it,
  // and nothing is posted.
  phone.respond(`GET ${route}`, { body: { code: 0, data: { default_chat_count: 5 } } });
  await plan.getStudyPlan();
  expect([saved, plan.chatCount]).toEqual([[], 0]);
  for (const study_plan of [null, { chat_count: 0 }]) {
    // Each case needs a learner of its own, since the first one has a plan of 5 once hers is made.
    sign(`without ${JSON.stringify(study_plan)}`);
    const data = { default_chat_count: 5, study_plan, study_progress: { today_cnt: 2 } };
    phone.respond(`GET ${route}`, { body: { code: 0, data } });
    await plan.getStudyPlan();
    await expect.poll(() => plan.chatCount).toBe(5);
    expect(plan.todayCount).toBe(2);
  }
  // Now she has 5, so a null plan is ignored: no third POST, and the count stays.
  phone.respond(`GET ${route}`, { body: { code: 0, data: { study_plan: null } } });
  await plan.getStudyPlan();
  expect([saved, plan.chatCount]).toEqual([["5", "5"], 5]);
});

test("an impatient learner saves her plan once, and is told when it fails", async () => {
  const study_plan = { chat_count: 6, push_time: "8:0" };
  phone.respond(`GET ${route}`, { body: { code: 0, data: { study_plan } } });
  await plan.getStudyPlan();
  const times: unknown[] = [];
  phone.respond(`POST ${route}`, ({ body }) => {
    times.push((body as { push_time: string }).push_time);
    return { body: { code: 1001, msg: "不行" } };
  });
  const { screen } = await showHome();
  const closed = showSetPlanDialog("learning_record");
  await expect.poll(() => screen.textContent).toContain("保存计划");
  const save = buttonOf(screen, "保存计划");
  save.click();
  save.click();
  await nextFrame();
  buttonOf(screen, "关闭").click();
  await expect.poll(() => screen.textContent).toContain("修改学习计划失败！");
  expect(await closed).toBe(true);
  // Two clicks give one POST, and the refusal is not sent again. The count of 6 stays because
  // `send` changes it only after code 0.
  expect([times, plan.chatCount]).toEqual([["8:0"], 6]);
});

test("a plan that gets lost on its way is sent again, and taken once", async () => {
  await showHome();
  const ids: unknown[] = [];
  phone.respond(`POST ${route}`, ({ headers }) => {
    ids.push(headers["x-request-id"]);
    return ids.length === 1 ? { status: 504 } : { body: { code: 0 } };
  });
  expect(await plan.setStudyPlan({ planCount: 8, pushTime: "7:05" })).toBe(true);
  // Two requests with one id between them: the id lets the service recognise the repeated plan.
  expect([plan.chatCount, ids.length, new Set(ids).size]).toEqual([8, 2, 1]);
});

test("what is made for whoever is signed out does not replace the plan of who signs in", async () => {
  sign(nobody);
  const saved: unknown[] = [];
  phone.respond(`POST ${route}`, ({ body }) => {
    saved.push(body);
    return { body: { code: 0 } };
  });
  phone.respond(`GET ${route}`, async () => {
    // The sign-in happens while the request of nobody is under way. Its null plan would otherwise
    // lead to `createPlan`, but `getStudyPlan` checks `isHere` after the answer, and `send` checks
    // again before it posts.
    await accountChannel.invoke("loginWithAuthCode", own);
    return { body: { code: 0, data: { study_plan: null } } };
  });
  await plan.getStudyPlan();
  await expect.poll(() => UserAccountManager.instance.isLogin).toBe(true);
  expect(saved).toEqual([]);
});
