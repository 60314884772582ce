import { expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CreditConfig, EntranceState } from "@/common/model/credit_config";
import { CreditWithdrawDetail } from "@/mine/model/credit_detail";
import { creditExchangeScholarship, getCreditDetail } from "@/mine/util/credit_http_util";
import { hurryPauses } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";
import { accountHeader, accounts } from "../../../demo/service/accounts";
import { payPoints } from "../../../demo/service/rtc";
import { service } from "../../../demo/service/service";
import { store } from "../../../demo/service/store";

test("a history without entries is no failure, and is asked for in whole seconds", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  expect(await getCreditDetail(new Date(1999), new Date(5500))).toEqual([]);
  expect(phone.requests.at(-1)?.query).toMatchObject({ from: "1", to: "5" });
});

test("a refused exchange tells the service's reason", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  expect(await creditExchangeScholarship()).toBe("请先登录");
});

test("an exchange that fails as the session ends is no success of nobody's", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  expect(account.user?.creditPoint).toBe(86);
  phone.respond("POST /qz_pay/v1/exchange_scholarship", async () => {
    await account.logout();
    return { status: 401 };
  });
  expect(await creditExchangeScholarship()).toBe("网络请求错误");
});

test("points that have gone elsewhere meanwhile are no exchange", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await UserAccountManager.instance.oneKeyLogin();
  phone.respond("POST /qz_pay/v1/exchange_scholarship", () => {
    payPoints("12000001", -50, "提现");
    return { status: 500 };
  });
  hurryPauses([5000, 6000, 30_000]);
  expect(await creditExchangeScholarship()).toBe("网络请求错误");
  expect(UserAccountManager.instance.user?.creditPoint).toBe(36);
});

test("a refusal is no late success of an exchange whose end the learner has seen", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  await account.oneKeyLogin();
  hurryPauses([5000, 6000, 30_000]);
  const path = "POST /qz_pay/v1/exchange_scholarship";
  const recover = phone.respond("GET /qz_pay/v1/balance", { status: 502 });
  phone.respond(path, async (_, real) => {
    await real();
    return { status: 500 };
  });
  expect(await creditExchangeScholarship()).toBe("网络请求错误");
  recover();
  payPoints("12000001", 30, "视频对话");
  await account.getUserBalance();
  phone.respond(path, { body: { code: 1006, msg: "积分已冻结" } });
  expect(await creditExchangeScholarship()).toBe("积分已冻结");
});

test("withdrawals without a total are added up, and damaged ones left out", () => {
  const details = [{ amount: 50, timestamp: 1 }, { timestamp: 2 }, { amount: 60, timestamp: 3 }];
  const history = CreditWithdrawDetail.fromJson({ details });
  expect(history).toMatchObject({ total: 110, details: [{ amount: 50 }, { amount: 60 }] });
});

test("a withdrawal is taken from the points once it is confirmed on its web page", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await store.load();
  payPoints("12000001", 100, "视频对话");
  const headers = { [accountHeader]: "12000001" };
  const body = new URLSearchParams({ amount: "160" });
  const path = "/qz_pay/v1/create_withdraw_order";
  const order = await service.request(path, { method: "POST", headers, body });
  const { data: made } = (await order.json()) as { data: { marvoll_url: string } };
  const withdrawn = async () => {
    const history = await service.request("/qz_rtc/v1/my_bonus_point/withdraw_detail", { headers });
    const { data } = (await history.json()) as { data: { total: number } };
    return [accounts.get("12000001")?.bonus_point, data.total];
  };
  expect(await withdrawn()).toEqual([186, 0]);
  const page = await (await service.request(made.marvoll_url)).text();
  const [, link = ""] = /href="([^"]+)"/.exec(page) ?? [];
  await service.request(link);
  await service.request(link);
  expect(await withdrawn()).toEqual([26, 160]);
});

test("an exchange turns all points into scholarship", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const headers = { [accountHeader]: "12000001" };
  const path = "/qz_pay/v1/exchange_scholarship";
  const reply = await service.request(path, { method: "POST", headers });
  expect(await reply.json()).toMatchObject({ code: 0, data: { scholarship: 172 } });
  expect(accounts.get("12000001")).toMatchObject({ bonus_point: 0, scholarship: 1432 });
});

test.each([
  [-1, EntranceState.open],
  [1, EntranceState.onlySpecial],
  [5, EntranceState.close],
  ["1", EntranceState.close],
  [undefined, EntranceState.close],
])("the entrance switch %s is read as %s", (value, state) => {
  const config = CreditConfig.fromJson({ withdraw_switch: 1, entrance_switch: value });
  expect(config).toMatchObject({ entranceState: state, withdrawSwitch: true, withdrawRatio: 1 });
});
