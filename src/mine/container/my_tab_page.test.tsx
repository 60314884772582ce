import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CreditConfig } from "@/common/model/credit_config";
import { signIn } from "@/common/testing_learner";
import { learnerId } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { MyTabPage } from "@/mine/container/my_tab_page";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;

beforeAll(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  account.initUserAccount();
});

afterEach(async () => {
  vi.restoreAllMocks();
  phone.responses.clear();
  await account.logout();
});

test("the tab follows who is signed in", async () => {
  await showHome();
  const { screen } = await showApp(<MyTabPage />);
  expect(buttonOf(screen, "登录")).toBeTruthy();
  await signIn();
  await expect.poll(() => screen.textContent).toContain("小米粒");
  await expect.poll(() => screen.textContent).toContain("128.50");
  await account.logout();
  await expect.poll(() => screen.textContent).not.toContain("小米粒");
  expect(buttonOf(screen, "登录")).toBeTruthy();
});

test("an account's money is out of sight once it is signed out", async () => {
  await showHome();
  await signIn();
  const { screen } = await showApp(<MyTabPage />);
  await expect.poll(() => screen.textContent).toContain("128.50");
  // The tab asks again, and has its answer before the one for this call.
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse");
  await wait(0);
  await account.getUserBalance();
  phone.respond("GET /qz_pay/v1/balance", () => new Promise(() => {}));
  await account.logout();
  await expect.poll(() => screen.textContent).not.toContain("小米粒");
  expect(screen.textContent).not.toContain("128.50");
});

test("what has been practised is asked for anew with each network, and no older answer undoes it", async () => {
  await showHome();
  await signIn();
  const id = await learnerId();
  await account.logout();
  (await Preferences.of(id)).clear();
  await signIn();
  const held = new Completer<void>();
  const answered = new Completer<void>();
  const release = phone.respond("GET /qz_study/v1/study_topic/count", async () => {
    release();
    await held.promise;
    setTimeout(() => answered.complete(), 50);
    return { body: { code: 0, data: { Status: { "-1": 3 } } } };
  });
  const { screen } = await showApp(<MyTabPage />);
  await expect.poll(() => screen.textContent).toContain("小米粒");
  expect(screen.textContent).toContain("查看-练过对话");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("查看8练过对话");
  held.complete();
  await answered.promise;
  expect(screen.textContent).toContain("查看8练过对话");
});

test("a new course counts at once, and the one that is learned comes first", async () => {
  await showHome();
  await signIn();
  const { screen } = await showApp(<MyTabPage />);
  await expect.poll(() => screen.textContent).toContain("已购课程 2查看全部");
  const course = (id: string, name: string) => ({ course: { id, name } });
  const info = [course("1", "问路"), course("2", "点餐"), course("3", "面试")];
  phone.respond("GET /qz_user/v1/bought_course", () => ({ body: { code: 0, data: { info } } }));
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse");
  await expect.poll(() => screen.textContent).toContain("已购课程 3查看全部问路");
  info.reverse();
  NotificationCenter.instance.postNotificationWithName("gotoClass", { data: "3" });
  await expect.poll(() => screen.textContent).toContain("已购课程 3查看全部面试");
});

test("courses bought on this phone count for somebody who is signed out", async () => {
  const info = [{ course: { id: "1", name: "问路" } }, { course: { id: "2", name: "点餐" } }];
  phone.respond("GET /qz_user/v1/bought_course", { body: { code: 0, data: { info } } });
  await showHome();
  const { screen } = await showApp(<MyTabPage />);
  await expect.poll(() => screen.textContent).toContain("已购课程 2查看全部");
  expect(screen.textContent).not.toContain("问路");
});

test("a record that could not be had comes when the tab is chosen", async () => {
  await showHome();
  await accountChannel.invoke("oneKeyLogin");
  phone.respond("GET /qz_user/v1/profile", { status: 500 });
  await account.isLoginAsync();
  const tab = new ViewKey<MyTabPage>();
  const { screen } = await showApp(<MyTabPage viewKey={tab} />);
  expect([account.isLogin, account.user]).toEqual([true, null]);
  phone.responses.clear();
  tab.state?.widgetWillAppear();
  await expect.poll(() => screen.textContent).toContain("小米粒");
});

test("points are out of sight while a store reviews the app", async () => {
  const config = { creditConfig: CreditConfig.fromJson({ entrance_switch: 0 }) };
  vi.spyOn(RTCConfigManager.instance, "getRtcConfig").mockResolvedValue(config as never);
  const isInReview = vi.spyOn(SettingManager.instance, "reviewModeEnabled", "get");
  isInReview.mockReturnValue(false);
  await showHome();
  const tab = new ViewKey<MyTabPage>();
  const { screen } = await showApp(<MyTabPage viewKey={tab} />);
  await expect.poll(() => screen.textContent).toContain("积分");
  isInReview.mockReturnValue(true);
  tab.state?.updateUI();
  await expect.poll(() => screen.textContent).not.toContain("积分");
});

test.each([
  [0, false],
  [1000, true],
])("who has %i fen and no course is led to the courses on offer: %s", async (balance, isLed) => {
  phone.respond("GET /qz_user/v1/bought_course", { body: { code: 0, data: { info: [] } } });
  const { screen } = await showHome();
  await signIn("13900004444");
  await account.updateUser(account.user!.copyWith({ balance }));
  void openPage(pages.PurchasedCoursePage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("尚未购买课程");
  expect(screen.textContent.includes("去选购")).toBe(isLed);
});
