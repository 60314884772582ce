import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface PayMethods {
  /** Pays an order on a payment platform; answers the index of the result. */
  pay(args: {
    payParams: { orderID: string; amount: string; timeStamp: string; payType: number };
  }): number;
  buyIAPProduct(args: {
    iapID: string | null;
    productID: string | null;
    iapIDs: string[];
    amount: number | null;
    useMVPay: boolean;
    courseID: string | null;
  }): { resultType: number; msg: string | null };
  checkHasUnverifiedIAPTransactions(): boolean;
}

export const payChannel = new MethodChannel<PayMethods>("com.qz.mirelo/pay_plugin_method");

/** The index of the state that a purchase in the phone's store has reached. */
export const payEvents = new EventChannel<number>("com.qz.mirelo/pay_plugin_event");
