/*
 * Translates the numbers that the host reports for payments into names, by their position in the
 * lists of the pay channel. The three readers treat bad values differently: payResultOf throws,
 * while the other two answer with a fallback that is not success.
 */
import { iapPayResults, iapPayStates, payResults } from "@/channels/pay";
import { textOf } from "@/toolkit/text_of";

export type PayResult = (typeof payResults)[number];
export type IAPPayResult = (typeof iapPayResults)[number];
export type IAPPayState = (typeof iapPayStates)[number];

export function payResultOf(value: unknown): PayResult {
  const result = isIndex(value) ? payResults[value] : undefined;
  if (!result) throw new TypeError(`${textOf(value)} is no result of a payment`);
  return result;
}

export function iapPayResultOf(value: unknown): IAPPayResult {
  // What is no result of a purchase must not pass for a paid one.
  if (!isIndex(value)) return "fetch_product_error";
  // A number past the end of the list counts as cancelled.
  return iapPayResults[value] ?? "cancel";
}

export function iapPayStateOf(value: unknown): IAPPayState {
  if (!Number.isInteger(value)) return "unknown";
  // Negative numbers count as the first state, those past the end as unknown.
  return iapPayStates[Math.max(0, value as number)] ?? "unknown";
}

/** As the statistics know it. */
export function payResultStringFrom(result: PayResult | undefined): string {
  // Two results that PayResult allows are reported as unknown, just like a missing one.
  const isKnown = result && result !== "in_verify" && result !== "send_receipt_error";
  return isKnown ? result : "unknown";
}

const isIndex = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 0;
