import type { IAPPayResult, PayResult } from "@/common/model/pay_result";

export const paymentPending = "支付中，请耐心等待";

/** What to tell of a top-up that was not seen to succeed, where nothing else is said of it. */
export function outcomeText(result: PayResult | IAPPayResult): string {
  const isPending = result === "in_verify" || result === "send_receipt_error";
  return isPending ? paymentPending : "充值失败";
}
