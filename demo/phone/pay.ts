/*
 * Answers the app's two ways to pay, an order through a payment platform and a top-up through the
 * store. Both ask in the sheet, have the outcome written into the service's books, and then
 * translate it by their own table of numbers. Money that is late is booked by a timer after the
 * app has had its answer.
 */
import { payChannel, payEvents } from "@/channels/pay";
import { wait } from "@/toolkit/timer";
import { accounts, payerOf } from "../service/accounts";
import { closeOrder, topUp } from "../service/pay";
import { store } from "../service/store";
import { signedInAccount } from "./account";
import type { Phone } from "./host";
import { askToPay, type Outcome } from "./pay_sheet";

const platforms = ["支付平台A", "支付平台B"];

/**
 * The keys are the sheet's outcomes, by which the number is looked up. The two tables differ:
 * processing is 5 here and 7 for a purchase.
 */
const payResult = {
  paid: 0,
  failed: 1,
  cancelled: 2,
  networkError: 4,
  processing: 5,
  verifying: 8,
};
const purchaseResult = {
  paid: 0,
  fetchProductError: 1,
  failed: 4,
  processing: 7,
  verifying: 8,
  cancelled: 10,
};
const purchaseState = {
  requestProducts: 0,
  createOrder: 1,
  inTransaction: 2,
  verify: 3,
  verifiedInBackground: 5,
};
/**
 * Outcomes without a text here, such as processing, answer with null as their message.
 */
const purchaseTexts: Partial<Record<Outcome, string>> = {
  paid: "充值成功",
  cancelled: "已取消购买",
  failed: "购买失败",
};

/** How long the money is on its way that does not come at once. */
const arrivalTime = 8000;

/**
 * Loading comes first, so that the change is made to the stored books; the promise settles once
 * they are saved.
 */
async function inBooks(write: () => void): Promise<void> {
  await store.load();
  write();
  await store.saved();
}

/** What the service hears of a payment: `settle` is told whether the money has come. */
async function tellService(
  outcome: Outcome,
  settle: (isPaid: boolean) => void,
  onLatePayment?: () => void,
): Promise<void> {
  if (outcome === "unanswered") return;
  if (outcome === "processing" || outcome === "verifying") {
    // Not awaited, so the app hears "processing" or "verifying" at once. After 8 seconds both
    // count as paid, and the callback runs once the books are saved.
    setTimeout(() => void inBooks(() => settle(true)).then(onLatePayment), arrivalTime);
  } else {
    await inBooks(() => settle(outcome === "paid"));
  }
}

/** Money is asked for in a sheet of the phone's own, and lands in the service's books. */
export function servePay(phone: Phone): void {
  const reach = async (state: number) => {
    phone.emit(payEvents, state);
    // Gives a viewer time to see each state; without a frame there is no pause.
    if (phone.frame) await wait(400);
  };

  phone.serve(payChannel, {
    pay: async ({ payParams: { payType, orderID, amount } }) => {
      if (phone.connection === "none") return payResult.networkError;
      // A payment platform is another app.
      phone.lifecycle("inactive");
      phone.lifecycle("paused");
      const payee = platforms[payType] ?? "";
      const outcome = await askToPay(phone.screen, { payee, amount: Number(amount) });
      // The app is back before the books are written, and gets its result only after that.
      phone.lifecycle("resumed");
      await tellService(outcome, (isPaid) => closeOrder(orderID, isPaid));
      return outcome === "unanswered" ? new Promise<never>(() => {}) : payResult[outcome];
    },

    buyIAPProduct: async ({ amount }) => {
      // Taken before the sheet opens, so a later change of account does not redirect the money.
      const buyer = signedInAccount() ?? "";
      await reach(purchaseState.requestProducts);
      // A missing amount and an amount of 0 both end here, before the sheet is shown.
      if (phone.connection === "none" || !amount) {
        return { resultType: purchaseResult.fetchProductError, msg: "无法连接应用商店" };
      }
      await reach(purchaseState.createOrder);
      await reach(purchaseState.inTransaction);
      const outcome = await askToPay(phone.screen, { payee: "应用商店", amount });
      if (outcome === "unanswered") return new Promise<never>(() => {});
      // A failed payment passes through this state too; only a cancelled one skips it.
      if (outcome !== "cancelled") await reach(purchaseState.verify);
      await tellService(
        outcome,
        (isPaid) => isPaid && topUp(payerOf(accounts.get(buyer)), amount),
        () => phone.emit(payEvents, purchaseState.verifiedInBackground),
      );
      return { resultType: purchaseResult[outcome], msg: purchaseTexts[outcome] ?? null };
    },

    checkHasUnverifiedIAPTransactions: () => false,
  });
}
