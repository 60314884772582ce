import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { payChannel, payEvents } from "@/channels/pay";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Product } from "@/pay/model/product";
import { PayPlugin } from "@/pay/plugin/pay_plugin";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const product = Object.assign(new Product(), { id: "7", iapId: "store.30", amount: 3000 });
const fromBalancePage = { product, iapIDs: ["store.30"], enterFrom: "mine_banlance" };
const fromCourse = { product, iapIDs: ["store.30"], courseId: "12", enterFrom: "course_page" };
const order = { orderID: "1", amount: "3000", timeStamp: "1700000000" };
const showAuthView = 4;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  UserAccountManager.instance.isLogin = true;
});

const argsOf = (method: string) =>
  phone.calls.filter((call) => call.method === method).map(({ args }) => args);
const answerPurchase = (answer: unknown) => phone.answer(payChannel.name, "buyIAPProduct", answer);
const balanceRequests = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/balance");

/** The analytics events of one name. */
const events = (name: string) =>
  (argsOf("onEventV3") as { event: string; extJsonStr: string }[])
    .filter(({ event }) => event === name)
    .map(({ extJsonStr }) => JSON.parse(extJsonStr) as object);

test.each([
  { reply: 0, result: "success", balances: 1, logs: 0 },
  { reply: 1, result: "fail", balances: 0, logs: 1 },
  { reply: 2, result: "cancel", balances: 0, logs: 0 },
])("a payment that ends in $result", async ({ reply, result, balances, logs }) => {
  phone.answer(payChannel.name, "pay", reply);
  expect(await PayPlugin.instance.pay(order, 1)).toBe(result);
  expect(argsOf("pay")).toEqual([{ payParams: { ...order, payType: 1 } }]);
  await expect.poll(() => balanceRequests()).toHaveLength(balances);
  expect(argsOf("uploadAlog")).toHaveLength(logs);
});

test("what the learner pays in the phone's sheet is in the balance", async () => {
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  const before = account.user?.balance ?? 0;
  const press = (name: string) => page.getByRole("button", { name }).click();

  const refused = PayPlugin.instance.pay(order, 0);
  await press("取消");
  expect(await refused).toBe("cancel");

  const paid = PayPlugin.instance.buyIAPProduct(fromBalancePage);
  await press("确认支付");
  // Else the old balance stays, and she may pay again.
  const replies = [{ status: 502 }];
  phone.respond("GET /qz_pay/v1/balance", (_, real) => replies.shift() ?? real());
  expect(await paid).toMatchObject({ resultType: "success" });
  await expect.poll(() => account.user?.balance).toBe(before + 3000);
  await account.logout();
  await phone.reset();
});

test("a purchase asks for its own proof of identity and is reported with its outcome", async () => {
  answerPurchase(() => {
    phone.emit(payEvents, 2);
    phone.emit(payEvents, showAuthView);
    return { resultType: 10, msg: "cancelled" };
  });
  const response = await PayPlugin.instance.buyIAPProduct(fromBalancePage);
  expect(response).toEqual({ resultType: "cancel", msg: "cancelled" });
  expect(argsOf("buyIAPProduct")).toEqual([
    expect.objectContaining({ iapID: "store.30", productID: "7", amount: 3000, courseID: null }),
  ]);
  expect(events("risk_msg")).toEqual([expect.objectContaining({ enter_from: "mine_banlance" })]);
  expect(events("confirm_charge")).toEqual([
    expect.objectContaining({ enter_from: "mine_balance", amount: 3000, result: "cancel" }),
  ]);
  expect(argsOf("monitorEvent")).toHaveLength(1);
  expect(argsOf("uploadAlog")).toEqual([]);
});

test("a purchase that is still being verified refreshes the balance", async () => {
  answerPurchase({ resultType: 8, msg: null });
  const response = await PayPlugin.instance.buyIAPProduct(fromCourse);
  expect(response.resultType).toBe("in_verify");
  await expect.poll(balanceRequests).toHaveLength(1);
  expect(argsOf("buyIAPProduct")).toEqual([expect.objectContaining({ courseID: "12" })]);
  expect(events("confirm_charge")).toEqual([
    expect.objectContaining({ enter_from: "course_order", course_id: "12" }),
  ]);
  expect(argsOf("uploadAlog")).toHaveLength(1);
});

test("a failed purchase leaves no listener behind", async () => {
  answerPurchase(() => {
    throw { code: "store" };
  });
  await expect(PayPlugin.instance.buyIAPProduct(fromCourse)).rejects.toMatchObject({
    code: "store",
  });
  answerPurchase(() => {
    phone.emit(payEvents, showAuthView);
    return null;
  });
  expect(await PayPlugin.instance.buyIAPProduct(fromCourse)).toEqual({
    resultType: "qz_create_order_error",
    msg: "充值失败",
  });
  expect(events("risk_msg")).toHaveLength(1);
});
