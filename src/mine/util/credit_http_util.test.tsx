import { expect, test } from "vitest";
import { CreditConfig, EntranceState } from "@/mine/model/credit_config";
import { creditExchangeScholarship, getCreditDetail } from "@/mine/util/credit_http_util";
import { startPhone } from "../../../demo/phone/phone";
import { accountHeader, accounts } from "../../../demo/service/accounts";
import { service } from "../../../demo/service/service";

test("a history without entries is no failure, and is asked for in whole seconds", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const details = await new Promise((onSuccess, onFailure) =>
    getCreditDetail({ from: new Date(1999), to: new Date(5500), onSuccess, onFailure }),
  );
  expect(details).toEqual([]);
  expect(phone.requests.at(-1)?.query).toMatchObject({ from: "1", to: "5" });
});

test("a refused exchange tells the service's reason", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const exchange = new Promise((onSuccess, onFailure) =>
    creditExchangeScholarship({ onSuccess, onFailure }),
  );
  await expect(exchange).rejects.toBe("请先登录");
});

test("a withdrawal is taken from the points and listed", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const headers = { [accountHeader]: "12000001" };
  const body = new URLSearchParams({ amount: "60" });
  await service.request("/qz_pay/v1/create_withdraw_order", { method: "POST", headers, body });
  expect(accounts.get("12000001")?.bonus_point).toBe(26);
  const history = await service.request("/qz_rtc/v1/my_bonus_point/withdraw_detail", { headers });
  expect(await history.json()).toMatchObject({ data: { total: 60, details: [{ amount: 60 }] } });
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
