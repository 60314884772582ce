import { beforeEach, expect, test } from "vitest";
import { secGuardChannel } from "@/channels/sec_guard";
import { WithdrawManager } from "@/mine/manager/withdraw_manager";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  const preferences = await Preferences.instance();
  preferences.remove("withdraw_date");
  preferences.remove("withdraw_error_count");
});

function order(body: unknown): Promise<unknown> {
  phone.respond("POST /qz_pay/v1/create_withdraw_order", { body });
  return new Promise((resolve) =>
    WithdrawManager.createWithdrawOrder({
      amount: 80_000,
      orderId: "",
      successCallback: resolve,
      failureCallback: (...failure) => resolve(failure),
    }),
  );
}

test.each([
  [{ code: 0 }, { withdrawUrl: "", needSMSAuth: false, needIDCert: false }],
  [{ code: 3025 }, { orderId: "", needSMSAuth: true, needIDCert: false }],
  [
    { code: 11106, data: { order_id: "o1" } },
    { orderId: "o1", needSMSAuth: false, needIDCert: true },
  ],
  [{ code: 3026 }, ["每日可提现3次，您已超过限制", true]],
  [{ code: 1001, msg: "余额不足" }, ["余额不足", false]],
])("the answer %j leads to %j", async (body, outcome) => {
  expect(await order(body)).toEqual(outcome);
});

test("a refused check ends the withdrawal", async () => {
  phone.answer(secGuardChannel.name, "showVerificationView", false);
  expect(await order({ code: 11104 })).toEqual(["验证失败", false]);
});

test("after a passed check the withdrawal goes on by itself", async () => {
  phone.answer(secGuardChannel.name, "showVerificationView", true);
  const outcome = order({ code: 11104 });
  const data = { marvoll_url: "https://pay.example/" };
  const codes = [11104, 0];
  phone.respond("POST /qz_pay/v1/create_withdraw_order", () => ({
    body: { code: codes.shift(), data },
  }));
  expect(await outcome).toMatchObject({ withdrawUrl: data.marvoll_url });
});

test("the third failed check of a day is the last, until the next day", async () => {
  const fail = () => WithdrawManager.increaseVerifyErrorCountAndCheckIfCouldWithdraw();
  expect([await fail(), await fail(), await fail()]).toEqual([true, true, false]);
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(false);
  const preferences = await Preferences.instance();
  await preferences.setInt("withdraw_date", Date.now() - 24 * 3600 * 1000);
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(true);
  expect(preferences.containsKey("withdraw_error_count")).toBe(false);
});
