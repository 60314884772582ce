import { isSameDay } from "@/common/util/date_text";
import { isStopped, postGuarded } from "@/common/util/guarded_post";
import { dataOf, messageOf } from "@/common/util/http_util";
import { learnerStore } from "@/common/util/learner";
import { asText } from "@/toolkit/json";

const dateKey = "withdraw_date";
const countKey = "withdraw_error_count";
const dailyLimit = 3;

/** Where a withdrawal goes on: at the payment service's page, or after a check of the learner. */
interface WithdrawRequestResult {
  withdrawUrl?: string;
  needSMSAuth?: boolean;
  needIDCert?: boolean;
  /** For the request after the check. */
  orderId?: string;
  failure?: undefined;
}

interface WithdrawFailure {
  failure: string;
  /** Whether the learner has to close it. */
  showAsDialog: boolean;
}

/** Learners who fail too many checks in a day may not withdraw before the next one. */
export const WithdrawManager = {
  async createWithdrawOrder(
    amount: number,
    orderId?: string,
  ): Promise<WithdrawRequestResult | WithdrawFailure> {
    const reply = await postGuarded("/qz_pay/v1/create_withdraw_order", {
      params: { amount, order_id: orderId || undefined },
      enterFrom: "withdraw",
    });
    const fail = (failure: string, showAsDialog = false) => ({ failure, showAsDialog });
    if (typeof reply === "string") return fail(reply);
    const { marvoll_url: url, order_id: id } = dataOf(reply);
    const order = { orderId: asText(id) ?? "" };
    switch (reply.code) {
      case 0:
        return { withdrawUrl: asText(url) ?? "" };
      case 3025:
        return { ...order, needSMSAuth: true };
      case 11106:
        return { ...order, needIDCert: true };
      case 3026:
        return fail("每日可提现3次，您已超过限制", true);
      case 3027:
        return fail("单次提现金额超过最大限制", true);
      default:
        return fail(isStopped(reply) ? "验证失败" : messageOf(reply));
    }
  },

  async checkIfCouldWithdraw(): Promise<boolean> {
    const store = await learnerStore();
    const date = store.getInt(dateKey);
    if (date === undefined) return true;
    if (isSameDay(date, Date.now())) return (store.getInt(countKey) ?? 0) < dailyLimit;
    store.remove(dateKey);
    store.remove(countKey);
    return true;
  },

  /** Counts a failed check of today, and answers whether the learner may try again. */
  async increaseVerifyErrorCountAndCheckIfCouldWithdraw(): Promise<boolean> {
    const store = await learnerStore();
    const date = store.getInt(dateKey);
    const isCounting = date !== undefined && isSameDay(date, Date.now());
    if (!isCounting) await store.setInt(dateKey, Date.now());
    const count = isCounting ? (store.getInt(countKey) ?? 0) + 1 : 1;
    await store.setInt(countKey, count);
    return count < dailyLimit;
  },
};
