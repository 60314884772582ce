import { beforeEach, expect, test } from "vitest";
import { showSetPlanDialog } from "@/chat/component/plan/plan_dialog";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { nextFrame } from "@/toolkit/testing";
import type { Phone } from "../../../demo/phone/host";
import { startPhone } from "../../../demo/phone/phone";

const plan = ChatPlanManager.instance;
const route = "/qz_study/v1/study_plan";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  if (!account.loginStatusReady.isCompleted) account.initUserAccount();
  await account.loginStatusReady.promise;
  if (!account.isLogin) await account.oneKeyLogin();
});

const answer = (chat_count: number, today_cnt = 0) => ({
  body: { code: 0, data: { study_plan: { chat_count }, study_progress: { today_cnt } } },
});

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
  await expect.poll(() => asked).toBe(1);
  await plan.setStudyPlan({ planCount: 8, pushTime: "7:05" });
  expect([plan.chatCount, plan.pushTime]).toEqual([8, "7:05"]);
  held.complete();
  await loading;
  expect([plan.chatCount, plan.todayCount]).toEqual([8, 2]);
});

test("without the service the last known plan holds", async () => {
  phone.respond(`GET ${route}`, answer(6, 4));
  await plan.getStudyPlan();
  phone.respond(`GET ${route}`, { status: 500, body: {} });
  plan.chatCount = 0;
  await plan.getStudyPlan();
  expect([plan.chatCount, plan.todayCount]).toEqual([6, 4]);
});

test("an impatient learner saves her plan once, and is told when it fails", async () => {
  phone.respond(`GET ${route}`, answer(6));
  await plan.getStudyPlan();
  let saves = 0;
  phone.respond(`POST ${route}`, () => {
    saves++;
    return { status: 500, body: {} };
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
  expect([saves, plan.chatCount]).toEqual([1, 6]);
});
