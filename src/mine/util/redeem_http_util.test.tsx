import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { redeem } from "@/mine/util/redeem_http_util";
import { hurryPauses } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";
import { accountHeader, accounts } from "../../../demo/service/accounts";
import { service } from "../../../demo/service/service";

const code = "MIRE-LO26-WORK-AB13";
const redeemPath = "/qz_pay/v1/redeem";
const lost = { status: 500 };
const patience = [3000, 5000, 6000, 30_000];
const failure = { failure: { msg: "网络请求错误", errorType: "fail" } };

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
});

test("a code that the service never took stays good, whatever else she gets meanwhile", async () => {
  hurryPauses(patience);
  phone.respond(`POST ${redeemPath}`, async () => {
    const account = accounts.get("12000001")!;
    accounts.put({ ...account, boughtCourses: ["14", ...account.boughtCourses] });
    const headers = { [accountHeader]: account.id };
    const body = new URLSearchParams({ redeem_code: "MIRE-LO26-COFF-EE12" });
    await service.request(redeemPath, { method: "POST", headers, body });
    return lost;
  });
  expect(await redeem(code, "test")).toEqual(failure);
});

test("a code whose answer is lost gives its course, though replies before it were lost as well", async () => {
  // A request sends itself again after 5 and 8 seconds: too late for these.
  hurryPauses([...patience, 8000]);
  const never = new Promise<never>(() => {});
  const replies = [never, never];
  phone.respond("GET /qz_pay/v1/redeem_record", (_, real) => replies.shift() ?? real());
  phone.respond(`POST ${redeemPath}`, async (_, real) => {
    await real();
    return lost;
  });
  expect(await redeem(code, "test")).toEqual({ data: { course_id: "13" } });
});

test("a code that was taken while the network went tells at the second try what it gave", async () => {
  hurryPauses(patience);
  const recover = phone.respond(`POST ${redeemPath}`, async (_, real) => {
    await real();
    phone.network("none");
    return lost;
  });
  // Requests may overtake each other.
  phone.respond("GET /qz_pay/v1/redeem_record", async (_, real) => {
    await wait(1000);
    return real();
  });
  expect(await redeem(code, "test")).toEqual(failure);
  recover();
  phone.network("wifi");
  await UserAccountManager.instance.getUserBoughtCourses();
  expect(await redeem(code, "test")).toEqual({ data: { course_id: "13" } });
});
