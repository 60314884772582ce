/*
 * Buys through the channel while clicking the sheet's buttons in the page, and compares the
 * channel's answer, the emitted states and the balance in the service's books.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { accountChannel } from "@/channels/account";
import { payChannel, payEvents } from "@/channels/pay";
import { accountHeader } from "../service/accounts";
import { service } from "../service/service";
import { signedInAccount } from "./account";
import { startPhone } from "./phone";

beforeEach(async () => (await startPhone({ frame: false })).reset());

const product = { iapID: "6", productID: "6", iapIDs: [], useMVPay: false, courseID: null };
const buy = () => payChannel.invoke("buyIAPProduct", { ...product, amount: 600 });

/**
 * An empty account stands for the guest.
 */
async function balance(account = ""): Promise<number> {
  const options = { headers: { [accountHeader]: account } };
  const reply = await service.request("/qz_pay/v1/balance", options);
  return ((await reply.json()) as { data: { balance: number } }).data.balance;
}

test("a guest has what she has paid, and hears of money that comes later", async () => {
  const states: number[] = [];
  const { cancel } = payEvents.stream.listen((state) => states.push(state));
  onTestFinished(cancel);
  const bought = buy();
  await page.getByText("确认支付").click();
  expect(await bought).toMatchObject({ resultType: 0 });
  expect(await balance()).toBe(600);

  const late = buy();
  await page.getByText("模拟其他结果").click();
  // Set before the outcome is chosen, since that click leads to the timer that brings the money.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  await page.getByText("处理中").click();
  expect(await late).toMatchObject({ resultType: 7 });
  // The purchase has been answered, but neither money nor the state for a late payment is there
  // yet.
  expect([await balance(), states.includes(5)]).toEqual([600, false]);
  // Ten seconds pass the eight that the money is on its way.
  await vi.advanceTimersByTimeAsync(10_000);
  // Polled, because the books are still being saved after the timer has fired, and the state
  // follows only then.
  await expect.poll(() => states.at(-1)).toBe(5);
  expect(await balance()).toBe(1200);

  // What a guest has paid in is hers once she signs in.
  const learner = { areaCode: "+86", phoneNum: "13900139000", authCode: "1234" };
  await accountChannel.invoke("loginWithAuthCode", learner);
  // The whole sum moves: 1200 for the learner, 0 left for the guest.
  expect(await balance(signedInAccount() ?? "")).toBe(1200);
  expect(await balance()).toBe(0);
});
