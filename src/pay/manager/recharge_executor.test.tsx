import { beforeEach, expect, test } from "vitest";
import { payChannel } from "@/channels/pay";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { learnerStore } from "@/common/util/learner";
import { showHome } from "@/main/testing_home";
import { recharge } from "@/pay/manager/recharge_executor";
import { PayPlatform } from "@/pay/model/pay_platform";
import { Payment } from "@/pay/model/payment";
import { getDefaultPayWay, getUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const orderRoute = "GET /qz_pay/v1/order";
const plugin = { success: 0, fail: 1, cancel: 2, notInstalled: 3, processing: 5, inVerify: 8 };
let phone: Phone;
let screen: HTMLElement;

const pay = (payPlatform = PayPlatform.aliPay) =>
  recharge({ amount: 600, enterFrom: "course_detail", courseId: "12", payPlatform }, new Payment());
const openOrder = async () => getUnverifiedOrder(await learnerStore());
const queries = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/order");

function answerQueriesWith(...statuses: number[]): void {
  phone.respond(orderRoute, () => ({
    body: { code: 0, data: { order: { status: statuses.shift() } } },
  }));
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  ({ screen } = await showHome());
  await signIn();
});

test.each(["fail", "processing"] as const)(
  "a payment that ends as %s is asked about until the service knows",
  async (answer) => {
    phone.answer(payChannel.name, "pay", plugin[answer]);
    answerQueriesWith(0, 2);
    expect(await pay()).toBe("success");
    expect(queries()).toHaveLength(2);
    expect(await openOrder()).toBeUndefined();
  },
);

test.each([
  ["a failed payment", plugin.fail, { status: 500 }],
  ["a payment under way", plugin.processing, { body: { code: 0, data: { order: { status: 0 } } } }],
  ["an answer nobody knows", 99, { body: { code: 1001, msg: "请先登录" } }],
])("after %s an order that stays open is remembered with its course", async (...row) => {
  const [, answer, reply] = row;
  phone.answer(payChannel.name, "pay", answer);
  phone.respond(orderRoute, reply);
  expect(await pay()).toBe("in_verify");
  expect(screen.textContent).toContain("支付中，请耐心等待");
  expect(queries()).toHaveLength(3);
  await expect.poll(openOrder).toEqual({ orderId: expect.any(String), courseId: "12" });
});

test("who has paid nothing is told so, and who may have paid is told to wait", async () => {
  phone.answer(payChannel.name, "pay", plugin.fail);
  answerQueriesWith(1);
  expect(await pay()).toBe("fail");
  await expect.poll(() => screen.textContent).toContain("充值失败");
  phone.answer(payChannel.name, "pay", plugin.inVerify);
  expect(await pay()).toBe("in_verify");
  await expect.poll(() => screen.textContent).toContain("支付中，请耐心等待");
});

test.each([
  [plugin.cancel, PayPlatform.wx, "cancel", PayPlatform.wx],
  [plugin.notInstalled, PayPlatform.aliPay, "not_install", PayPlatform.wx],
  [plugin.notInstalled, PayPlatform.wx, "not_install", PayPlatform.aliPay],
])("the answer %i of platform %i proposes another way the next time", async (...row) => {
  const [answer, platform, result, proposed] = row;
  phone.answer(payChannel.name, "pay", answer);
  expect(await pay(platform)).toBe(result);
  await expect.poll(getDefaultPayWay).toBe(proposed);
});

test("a top-up that stays open is remembered for who has paid, though she has gone", async () => {
  const answer = new Completer<number>();
  phone.answer(payChannel.name, "pay", () => answer.promise);
  const store = await learnerStore();
  const paying = pay();
  await expect.poll(() => phone.calls.map(({ method }) => method)).toContain("pay");
  await UserAccountManager.instance.logout();
  answer.complete(plugin.inVerify);
  await paying;
  expect(getUnverifiedOrder(store)).toMatchObject({ courseId: "12" });
  expect(await openOrder()).toBeUndefined();
});

test("without an order nothing is paid, and the service says why", async () => {
  phone.respond("POST /qz_pay/v1/create_order", { body: { code: 1001, msg: "账号异常" } });
  expect(await pay()).toBe("fail");
  await expect.poll(() => screen.textContent).toContain("账号异常");
  expect(phone.calls.filter(({ method }) => method === "pay")).toHaveLength(0);
});

test("nobody is asked to pay for an order of somebody who has gone", async () => {
  phone.respond("POST /qz_pay/v1/create_order", async (_, real) => {
    const order = await real();
    await UserAccountManager.instance.logout();
    return order;
  });
  expect(await pay()).toBe("fail");
  expect(phone.calls.filter(({ method }) => method === "pay")).toHaveLength(0);
});
