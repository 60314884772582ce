import { beforeEach, expect, test } from "vitest";
import { payChannel } from "@/channels/pay";
import { PayPlatform } from "@/pay/model/pay_platform";
import { recharge } from "@/pay/manager/recharge_executor";
import { getDefaultPayWay, getUnverifiedOrder } from "@/pay/utils/pay_cache_util";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const orderRoute = "GET /qz_pay/v1/order";
const plugin = { success: 0, fail: 1, cancel: 2, notInstalled: 3 };
let phone: Phone;

const pay = (payPlatform = PayPlatform.aliPay) =>
  recharge({ amount: 600, enterFrom: "course_detail", courseId: "12", payPlatform });
const queries = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/order");

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
});

test("a payment that looks failed is asked about until the service knows", async () => {
  phone.answer(payChannel.name, "pay", plugin.fail);
  const statuses = [0, 2];
  phone.respond(orderRoute, () => ({
    body: { code: 0, data: { order: { status: statuses.shift() } } },
  }));
  expect(await pay()).toBe("success");
  expect(queries()).toHaveLength(2);
  expect(await getUnverifiedOrder()).toBeUndefined();
});

test.each([
  ["a failed payment", plugin.fail, { status: 500 }],
  ["an answer nobody knows", 99, { body: { code: 0, data: { order: { status: 0 } } } }],
])("after %s an order that stays open is remembered with its course", async (...row) => {
  const [, answer, reply] = row;
  phone.answer(payChannel.name, "pay", answer);
  phone.respond(orderRoute, reply);
  expect(await pay()).toBe("in_verify");
  expect(queries()).toHaveLength(3);
  await expect.poll(getUnverifiedOrder).toEqual({ orderId: expect.any(String), courseId: "12" });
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

test("without an order nothing is paid", async () => {
  phone.respond("POST /qz_pay/v1/create_order", { body: { code: 1001, msg: "请先登录" } });
  expect(await pay()).toBe("fail");
  expect(phone.calls.filter(({ method }) => method === "pay")).toHaveLength(0);
});
