import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { currentCall } from "@/chat/manager/current_call";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { signIn } from "@/common/testing_learner";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const exchanges = () => phone.requests.filter(({ path }) => path.endsWith("exchange_scholarship"));

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  await signIn();
});

test("all points become scholarship once the learner agrees, and none are left to exchange", async () => {
  const closed = openPage(pages.CreditInfoPage({ enterFrom: "video_chat" }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("兑换奖学金");
  buttonOf(screen, "兑换奖学金").click();
  await expect.poll(() => screen.textContent).toContain("当前积分 86分，可全部兑换为奖学金 ¥1.72");
  buttonOf(screen, "暂不兑换").click();
  await expect.poll(() => screen.textContent).not.toContain("暂不兑换");
  expect(exchanges()).toHaveLength(0);

  buttonOf(screen, "兑换奖学金").click();
  await expect.poll(() => screen.textContent).toContain("确认兑换");
  buttonOf(screen, "确认兑换").click();
  await expect.poll(() => screen.textContent).toContain("成功兑换奖学金¥1.72");
  await expect.poll(() => UserAccountManager.instance.user?.creditPoint).toBe(0);

  await expect.poll(() => screen.textContent).not.toContain("确认兑换");
  buttonOf(screen, "兑换奖学金").click();
  await expect.poll(() => screen.textContent).toContain("积分不足");
  buttonOf(screen, "好的").click();
  await closed;
  expect(exchanges()).toHaveLength(1);
});

test("an exchange whose answer is lost counts as what it was", async () => {
  const route = "POST /qz_pay/v1/exchange_scholarship";
  const exchange = async () => {
    buttonOf(screen, "兑换奖学金").click();
    await expect.poll(() => screen.textContent).toContain("确认兑换");
    buttonOf(screen, "确认兑换").click();
  };
  const network = ReachabilityPlugin.instance;
  network.networkStatus = NetworkStatus.notReachable;
  phone.respond(route, { status: 500 });
  void openPage(pages.CreditInfoPage({ enterFrom: "mine" }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("兑换奖学金");
  await exchange();
  await expect.poll(() => screen.textContent).toContain("网络请求错误");
  expect(UserAccountManager.instance.user?.creditPoint).toBe(86);

  network.networkStatus = NetworkStatus.reachableViaWiFi;
  phone.respond(route, async (_, real) => {
    await real();
    return { status: 500 };
  });
  await expect.poll(() => screen.textContent).not.toContain("确认兑换");
  await exchange();
  await expect.poll(() => screen.textContent).toContain("成功兑换奖学金¥1.72");
});

test("a page that tries again by itself neither flickers nor says again that it has failed", async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(RTCConfigManager.instance, "getRtcConfig").mockResolvedValue(undefined);
  const held = new Completer();
  const asked: unknown[] = [];
  phone.respond("GET /qz_rtc/v1/my_bonus_point", async (request, real) => {
    asked.push(request);
    if (asked.length === 1) return { status: 504 };
    await held.promise;
    return real();
  });
  const toast = vi.spyOn(QZToast, "showToast");
  void openPage(pages.CreditInfoPage({ enterFrom: "mine" }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("网络不可用");
  await expect.poll(() => asked.length).toBe(2);
  expect(screen.querySelector("[role=progressbar]")).toBeNull();
  held.complete();
  await expect.poll(() => screen.textContent).toContain("今日积分");
  expect(toast.mock.calls).toEqual([["数据加载失败, 请重新进入"]]);
});

test("who has chatted today reads how often, and gets to the next chat", async () => {
  const study_plan = { chat_count: 5 };
  const data = { study_plan, study_progress: { today_cnt: 2 } };
  phone.respond("GET /qz_study/v1/study_plan", { body: { code: 0, data } });
  void openPage(pages.CreditInfoPage({ enterFrom: "mine" }), { mayRepeat: true });
  await ChatPlanManager.instance.getStudyPlan();
  await expect.poll(() => screen.textContent).toContain("今日闪聊  2次");
  buttonOf(screen, "去闪聊").click();
  await expect.poll(() => currentCall.value).toBeDefined();
});
