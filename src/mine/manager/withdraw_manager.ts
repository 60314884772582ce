import { isSameDay } from "@/common/util/date_text";
import { isStopped, postGuarded } from "@/common/util/guarded_post";
import { messageOf } from "@/common/util/http_util";
import { asText, isMap, type JsonMap } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";

const dateKey = "withdraw_date";
const countKey = "withdraw_error_count";
const dailyLimit = 3;

/** Where a withdrawal goes on: at the payment service's page, or after a check of the learner. */
export interface WithdrawRequestResult {
  withdrawUrl?: string;
  needSMSAuth: boolean;
  /** For the request after the check. */
  orderId?: string;
  needIDCert: boolean;
}

interface WithdrawOrder {
  /** In fen. */
  amount: number;
  orderId?: string | undefined;
  successCallback: (result: WithdrawRequestResult) => void;
  failureCallback: (message: string, showAsDialog: boolean) => void;
}

/** Learners who fail too many checks in a day may not withdraw before the next one. */
export const WithdrawManager = {
  createWithdrawOrder(order: WithdrawOrder): void {
    const params = { amount: order.amount, order_id: order.orderId || undefined };
    const options = { params, enterFrom: "withdraw" };
    void postGuarded("/qz_pay/v1/create_withdraw_order", options).then((reply) => {
      if (typeof reply === "string") order.failureCallback(reply, false);
      else handle(reply, order);
    });
  },

  async checkIfCouldWithdraw(): Promise<boolean> {
    const preferences = await Preferences.instance();
    const date = preferences.getInt(dateKey);
    if (date === undefined) return true;
    if (isSameDay(date, Date.now())) return (preferences.getInt(countKey) ?? 0) < dailyLimit;
    preferences.remove(dateKey);
    preferences.remove(countKey);
    return true;
  },

  /** Counts a failed check of today, and answers whether the learner may try again. */
  async increaseVerifyErrorCountAndCheckIfCouldWithdraw(): Promise<boolean> {
    const preferences = await Preferences.instance();
    const date = preferences.getInt(dateKey);
    const isCounting = date !== undefined && isSameDay(date, Date.now());
    if (!isCounting) await preferences.setInt(dateKey, Date.now());
    const count = isCounting ? (preferences.getInt(countKey) ?? 0) + 1 : 1;
    await preferences.setInt(countKey, count);
    return count < dailyLimit;
  },
};

function handle(reply: JsonMap, order: WithdrawOrder): void {
  const { successCallback, failureCallback } = order;
  const data = isMap(reply.data) ? reply.data : {};
  const orderId = asText(data.order_id) ?? "";
  switch (reply.code) {
    case 0: {
      const withdrawUrl = asText(data.marvoll_url) ?? "";
      return successCallback({ withdrawUrl, needSMSAuth: false, needIDCert: false });
    }
    case 3025:
      return successCallback({ needSMSAuth: true, orderId, needIDCert: false });
    case 11106:
      return successCallback({ needSMSAuth: false, orderId, needIDCert: true });
    case 3026:
      return failureCallback("每日可提现3次，您已超过限制", true);
    case 3027:
      return failureCallback("单次提现金额超过最大限制", true);
    default:
      return failureCallback(isStopped(reply) ? "验证失败" : messageOf(reply), false);
  }
}
