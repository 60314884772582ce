import { expect, test } from "vitest";
import { CreditConfig } from "@/common/model/credit_config";
import { checkWithdrawAmount } from "@/mine/util/withdraw_amount";

const config = CreditConfig.fromJson({ withdraw_ratio: 1, withdraw_threshold: 500 });

test.each([
  ["", 1000, undefined],
  ["abc", 1000, "请输入正确的数字"],
  ["1.2.3", 1000, "请输入正确的数字"],
  ["10.01", 1000, "输入金额超过积分余额"],
  ["4.99", 1000, "最低只能提现5.00元哦"],
  ["3", 200, "输入金额超过积分余额"],
  ["5.234", 1000, "最低提现单位只能为分哦"],
  ["5.2301", 1000, "最低提现单位只能为分哦"],
])("%s of %i points is refused", (text, points, error) => {
  expect(checkWithdrawAmount(text, points, config)).toEqual({ canWithdraw: false, error });
});

test.each(["10.00", "5", "5.29", "5.2300", "7."])("%s is accepted", (text) => {
  expect(checkWithdrawAmount(text, 1000, config)).toEqual({ canWithdraw: true });
});

test("without a threshold of its own the least is a tenth of a yuan", () => {
  const free = CreditConfig.fromJson({ withdraw_threshold: 0 });
  expect(checkWithdrawAmount("0.05", 1000, free).error).toBe("最低只能提现0.10元哦");
});

test.each([undefined, CreditConfig.fromJson({})])("without rules the usual ones hold", (rules) => {
  expect(checkWithdrawAmount("900", 100_000, rules)).toEqual({ canWithdraw: true });
  expect(checkWithdrawAmount("799", 100_000, rules).error).toBe("最低只能提现800.00元哦");
});
