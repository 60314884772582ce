import { payChannel, payEvents } from "@/channels/pay";
import { accounts } from "../service/accounts";
import { topUp } from "../service/pay";
import { store } from "../service/store";
import { signedInAccount } from "./account";
import { askToPay } from "./pay_sheet";
import type { Phone } from "./phone";

const platforms = ["支付平台A", "支付平台B"];

const paid = 0;
const payResult = { cancel: 2, networkError: 4 };
const purchaseResult = { fetchProductError: 1, cancel: 10 };
const purchaseState = { requestProducts: 0, createOrder: 1, inTransaction: 2, verify: 3 };

async function settle(amount: number): Promise<void> {
  await store.load();
  const account = accounts.get(signedInAccount() ?? "");
  if (account) topUp(account, amount);
  await store.saved();
}

/** Money is asked for in a sheet of the phone's own, and lands in the service's books. */
export function servePay(phone: Phone): void {
  const reach = async (state: number) => {
    phone.emit(payEvents, state);
    if (phone.frame) await new Promise((resolve) => setTimeout(resolve, 400));
  };

  phone.serve(payChannel, {
    pay: async ({ payParams: { payType, ...order } }) => {
      if (phone.connection === "none") return payResult.networkError;
      const amount = Number(order.amount);
      const payee = platforms[payType] ?? "";
      if (!(await askToPay(phone.screen, { payee, amount }))) return payResult.cancel;
      await settle(amount);
      return paid;
    },

    buyIAPProduct: async ({ amount }) => {
      await reach(purchaseState.requestProducts);
      if (phone.connection === "none" || !amount) {
        return { resultType: purchaseResult.fetchProductError, msg: "无法连接应用商店" };
      }
      await reach(purchaseState.createOrder);
      await reach(purchaseState.inTransaction);
      if (!(await askToPay(phone.screen, { payee: "应用商店", amount }))) {
        return { resultType: purchaseResult.cancel, msg: "已取消购买" };
      }
      await reach(purchaseState.verify);
      await settle(amount);
      return { resultType: paid, msg: "充值成功" };
    },

    checkHasUnverifiedIAPTransactions: () => false,
  });
}
