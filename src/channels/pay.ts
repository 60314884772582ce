import { EventChannel, MethodChannel } from "@/toolkit/channel";

/** What comes of paying an order on a platform. `pay` answers a place in this list. */
export const payResults = [
  "success",
  "fail",
  "cancel",
  "not_install",
  "network_error",
  "processing",
  "exchange_success",
  "exchange_fail",
  "in_verify",
  "send_receipt_error",
] as const;

/** What comes of a purchase in the phone's store. `resultType` is a place in this list. */
export const iapPayResults = [
  "success",
  "fetch_product_error",
  "qz_create_order_error",
  "mv_create_order_error",
  "apple_create_order_error",
  "intercept_error",
  "risk_error",
  "send_receipt_error",
  "in_verify",
  "have_unfinished_order",
  "cancel",
] as const;

/** How far a purchase in the phone's store has come. `payEvents` bring places in this list. */
export const iapPayStates = [
  "request_products",
  "create_order",
  "in_transaction",
  "verify_transaction",
  "show_auth_view",
  "verified_in_background",
  "unknown",
] as const;

interface PayMethods {
  /**
   * Pays an order on a payment platform. The amount is in fen, `payType` is 0 for Alipay and 1 for
   * WeChat. No page leads to it: top-ups show only on an iPhone, where the phone's store sells them.
   */
  pay(args: {
    payParams: { orderID: string; amount: string; timeStamp: string; payType: number };
  }): number;
  /**
   * Buys in the phone's store. Top-ups show while the setting `review_mode_enabled` is 1 or missing.
   * Success means that the service has taken the store's receipt, so that the money is in the
   * learner's balance: the app then buys the course with it.
   */
  buyIAPProduct(args: {
    iapID: string | null;
    productID: string | null;
    iapIDs: string[];
    amount: number | null;
    useMVPay: boolean;
    courseID: string | null;
  }): { resultType: number; msg: string | null };
  /** Whether the store has a paid purchase that the service has not credited yet. */
  checkHasUnverifiedIAPTransactions(): boolean;
}

export const payChannel = new MethodChannel<PayMethods>("com.qz.mirelo/pay_plugin_method");

/** `verified_in_background` also comes when nobody waits for it: the balance has grown. */
export const payEvents = new EventChannel<number>("com.qz.mirelo/pay_plugin_event");
