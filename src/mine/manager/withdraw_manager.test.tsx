import { beforeEach, expect, test } from "vitest";
import { secGuardChannel } from "@/channels/sec_guard";
import { learnerStore, setLearner } from "@/common/util/learner";
import { WithdrawManager } from "@/mine/manager/withdraw_manager";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner("anna");
  (await learnerStore()).clear();
});

function order(body: unknown): Promise<unknown> {
  phone.respond("POST /qz_pay/v1/create_withdraw_order", { body });
  return WithdrawManager.createWithdrawOrder(80_000, "");
}

test.each([
  [{ code: 0 }, { withdrawUrl: "" }],
  [{ code: 3025 }, { orderId: "", needSMSAuth: true }],
  [
    { code: 11106, data: { order_id: "o1" } },
    { orderId: "o1", needIDCert: true },
  ],
  [{ code: 3026 }, { failure: "每日可提现3次，您已超过限制", showAsDialog: true }],
  [
    { code: 1001, msg: "余额不足" },
    { failure: "余额不足", showAsDialog: false },
  ],
])("the answer %j leads to %j", async (body, outcome) => {
  expect(await order(body)).toEqual(outcome);
});

test("a refused check ends the withdrawal", async () => {
  phone.answer(secGuardChannel.name, "showVerificationView", false);
  expect(await order({ code: 11104 })).toMatchObject({ failure: "验证失败" });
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

test("the third failed check of a day is the learner's last, until the next day", async () => {
  const fail = () => WithdrawManager.increaseVerifyErrorCountAndCheckIfCouldWithdraw();
  expect([await fail(), await fail(), await fail()]).toEqual([true, true, false]);
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(false);

  setLearner("bella");
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(true);
  setLearner("anna");
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(false);

  const store = await learnerStore();
  await store.setInt("withdraw_date", Date.now() - 24 * 3600 * 1000);
  expect(await WithdrawManager.checkIfCouldWithdraw()).toBe(true);
  expect(store.containsKey("withdraw_error_count")).toBe(false);
});
