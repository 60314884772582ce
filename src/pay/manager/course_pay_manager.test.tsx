import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { iapPayStates, payEvents } from "@/channels/pay";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Course } from "@/common/model/course";
import { CourseDetail } from "@/common/model/course_detail";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { signIn } from "@/common/testing_learner";
import { learnerStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { buttonOf, showHome } from "@/main/testing_home";
import { buyCourse } from "@/pay/manager/course_pay_manager";
import { getUnverifiedOrder, saveUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { platform } from "@/toolkit/platform";
import { PageRoute } from "@/toolkit/route";
import type { TestApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let navigator: TestApp["navigator"];

const text = () => screen.textContent;
const exchanges = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/exchange");
const buy = (id: string) =>
  buyCourse(new CourseDetail({ course: Course.fromJson({ id, price: 8900 }) }), "test");

/** The panel takes no taps until it could be read. */
async function confirm(): Promise<void> {
  await expect.poll(text).toContain("余额支付");
  const tap = () => {
    buttonOf(screen, "确认支付").click();
    return exchanges();
  };
  const before = exchanges().length;
  await expect.poll(tap).toHaveLength(before + 1);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen, navigator } = await showHome());
  await signIn();
  (await learnerStore()).clear();
});

test("two taps open one panel, and a refused purchase says why", async () => {
  const purchases = [buy("14"), buy("14")];
  phone.respond("POST /qz_pay/v1/exchange", { body: { code: 1005, msg: "余额不足" } });
  await confirm();
  await expect.poll(text).toContain("余额不足");
  expect(text()).toContain("余额支付");
  buttonOf(screen, "关闭").click();
  await Promise.all(purchases);
  await expect.poll(text).not.toContain("余额支付");
});

test("a course whose panel was closed while it was being bought is not bought again", async () => {
  const release = phone.hold("POST /qz_pay/v1/exchange");
  const first = buy("14");
  await confirm();
  buttonOf(screen, "关闭").click();
  await first;
  await expect.poll(text).not.toContain("余额支付");
  await buy("14");
  expect(text()).toContain("支付中，请耐心等待");
  expect(text()).not.toContain("余额支付");
  release();
  expect(exchanges()).toHaveLength(1);
});

test("a top-up that the service does not know does not stand in the way of a purchase", async () => {
  const store = await learnerStore();
  saveUnverifiedOrder(store, { orderId: "unknown", courseId: "" });
  const purchase = buy("14");
  await expect.poll(text).toContain("余额支付");
  expect(getUnverifiedOrder(store)).toBeUndefined();
  buttonOf(screen, "关闭").click();
  await purchase;
});

test("a top-up that cannot be asked about stays open", async () => {
  const store = await learnerStore();
  saveUnverifiedOrder(store, { orderId: "9", courseId: "" });
  phone.respond("GET /qz_pay/v1/order", { status: 500 });
  await buy("14");
  expect(text()).toContain("支付中，请耐心等待");
  expect(getUnverifiedOrder(store)).toMatchObject({ orderId: "9" });
});

test("a purchase whose answer is lost is told, once, when it has happened all the same", async () => {
  const told: unknown[] = [];
  const observer = NotificationCenter.instance.addObserverForName("buyOrRedeemCourse", (event) =>
    told.push(event.data),
  );
  phone.respond("POST /qz_pay/v1/exchange", async (_, real) => {
    await real();
    return { status: 500 };
  });
  const purchase = buy("14");
  await confirm();
  await expect.poll(text).toContain("支付完成！");
  expect(told).toEqual([["14"]]);
  observer.cancel();
  await purchase;
});

test("a course is not paid for again when the answer and all looks got lost", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  let findCourse = () => {};
  phone.respond("POST /qz_pay/v1/exchange", async (_, real) => {
    findCourse = phone.respond("GET /qz_course/v1/course/14", { status: 500 });
    await real();
    return { status: 500 };
  });
  const purchase = buy("14");
  await confirm();
  const secondLater = async () => {
    await vi.advanceTimersByTimeAsync(1000);
    return text();
  };
  await expect.poll(secondLater).toContain("网络请求错误");
  const looks = () => phone.requests.filter(({ path }) => path === "/qz_course/v1/course/14");
  const { length } = looks();
  buttonOf(screen, "确认支付").click();
  await expect.poll(() => looks().length).toBeGreaterThan(length);
  await expect.poll(() => buttonOf(screen, "确认支付")).toBeTruthy();
  expect(text()).toContain("支付中，请耐心等待");
  findCourse();
  buttonOf(screen, "确认支付").click();
  await expect.poll(text).toContain("支付完成！");
  expect(exchanges()).toHaveLength(1);
  await purchase;
});

test("who taps again without a network is not told that a payment is under way", async () => {
  const purchase = buy("14");
  await expect.poll(text).toContain("余额支付");
  const go = (connection: "none" | "wifi", status: NetworkStatus) => {
    phone.network(connection);
    ReachabilityPlugin.instance.networkStatus = status;
  };
  onTestFinished(() => go("wifi", NetworkStatus.reachableViaWiFi));
  go("none", NetworkStatus.notReachable);
  await confirm();
  await expect.poll(text).toContain("网络请求错误");
  await expect.poll(text).not.toContain("网络请求错误");
  buttonOf(screen, "确认支付").click();
  await expect.poll(text).toContain("网络请求失败");
  expect(text()).not.toContain("支付中，请耐心等待");
  go("wifi", NetworkStatus.reachableViaWiFi);
  buttonOf(screen, "确认支付").click();
  await expect.poll(text).toContain("支付完成！");
  await purchase;
});

test("who has spent all on a course keeps the courses' tab", async () => {
  const account = UserAccountManager.instance;
  await signIn("13900139000");
  let balance = 8900;
  phone.respond("GET /qz_pay/v1/balance", () => ({ body: { code: 0, data: { balance } } }));
  phone.respond("POST /qz_pay/v1/exchange", () => {
    balance = 0;
    return { body: { code: 0, data: { bill_no: 1 } } };
  });
  const profile = { user_id: account.user?.userId, paying: true };
  phone.respond("GET /qz_user/v1/profile", { body: { code: 0, data: { profile, balance: 0 } } });
  const purchase = buy("14");
  await confirm();
  await purchase;
  await expect.poll(() => account.balance).toBe(0);
  expect(account.hasCourseTab).toBe(true);
});

test("a course without a price cannot be bought", async () => {
  await buyCourse(new CourseDetail({ course: Course.fromJson({ id: "14" }) }), "test");
  expect(text()).toContain("返回数据异常");
  expect(text()).not.toContain("余额支付");
});

test("a purchase that is under way for one learner is not told to the next", async () => {
  const release = phone.hold("POST /qz_pay/v1/exchange");
  const first = buy("14");
  await confirm();
  buttonOf(screen, "关闭").click();
  await first;
  await signIn("13900139000");
  await expect.poll(text).not.toContain("余额支付");
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: { balance: 8900 } } });
  const second = buy("14");
  await expect.poll(text).toContain("余额支付");
  release();
  buttonOf(screen, "关闭").click();
  await second;
  expect(text()).not.toContain("您已购买此课程");
});

test("a purchase that the service is still working on when its answer is lost is found out", async () => {
  phone.respond("POST /qz_pay/v1/exchange", (_, real) => {
    setTimeout(() => void real(), 1500);
    return { status: 504 };
  });
  const purchase = buy("14");
  await confirm();
  await expect.poll(text).toContain("支付中，请耐心等待");
  await expect.poll(text).toContain("支付完成！");
  expect(exchanges()).toHaveLength(1);
  await purchase;
});

test("a course that waits for the balance does not hold up the purchase on another page", async () => {
  const release = phone.hold("GET /qz_pay/v1/balance");
  const first = buy("14");
  await expect.poll(text).toContain("正在获取余额");
  void navigator.push(new PageRoute({ builder: () => "another page" }));
  const second = buy("13");
  await expect.poll(text).toContain("正在获取余额");
  release();
  await first;
  await expect.poll(text).toContain("余额支付");
  buttonOf(screen, "关闭").click();
  await second;
});

test("the panel does not open over another page", async () => {
  const release = phone.hold("GET /qz_pay/v1/balance");
  const purchase = buy("14");
  await expect.poll(text).toContain("正在获取余额");
  void navigator.push(new PageRoute({ builder: () => "another page" }));
  release();
  await purchase;
  expect(text()).not.toMatch(/余额支付|正在获取余额/);
});

test("a top-up that an iPhone's store still works on does not lock the panel", async () => {
  const system = vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  onTestFinished(() => system.mockRestore());
  DevicePlugin.instance.pushDialogCompleter = undefined;
  const purchase = buy("14");
  await expect.poll(text).toContain("余额支付");
  phone.emit(payEvents, iapPayStates.indexOf("in_transaction"));
  await expect.poll(text).toContain("购买中...");
  await expect.poll(text).not.toContain("购买中...");
  buttonOf(screen, "关闭").click();
  await purchase;
});
