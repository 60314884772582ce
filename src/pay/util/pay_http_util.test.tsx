/*
 * Tests `createOrder` on a started phone whose service replies and verification result are
 * scripted, and judges it by its answer and by the requests that the phone recorded. The phone is
 * started and reset before each test, so a test sets up its own answers first.
 */
import { beforeEach, expect, test } from "vitest";
import { secGuardChannel } from "@/channels/sec_guard";
import { createOrder } from "@/pay/util/pay_http_util";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const orderRoute = "POST /qz_pay/v1/create_order";
const order = { order_id: "1", marvoll_order_id: "p1", timestamp: 1_600_000_000 };
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
});

test("an order that risk control stops is sent again, unchanged, once a person has passed", async () => {
  phone.answer(secGuardChannel.name, "showVerificationView", true);
  // Handed out one per request: the first order meets 11105, the second gets through.
  const replies = [
    { code: 11105, msg: "请先验证" },
    { code: 0, data: order },
  ];
  phone.respond(orderRoute, () => ({ body: replies.shift() }));
  const request = { amount: 600, orderTitle: "充值", enterFrom: "course_detail", courseId: "12" };
  expect(await createOrder(request)).toMatchObject({ orderId: "1", marvollOrderId: "p1" });
  const [first, second] = phone.requests.map(({ body }) => body);
  // The amount goes in as the number 600 and is expected as text in the recorded body.
  expect(first).toMatchObject({ order_title: "充值", amount: "600", course_id: "12" });
  expect(second).toEqual(first);
});

test("whoever does not pass gets no order", async () => {
  phone.answer(secGuardChannel.name, "showVerificationView", false);
  phone.respond(orderRoute, { body: { code: 11104 } });
  expect(await createOrder({ amount: 600, enterFrom: "mine_banlance" })).toBe("验证失败");
  // A single request shows that the order was not sent again.
  expect(phone.requests).toHaveLength(1);
});
