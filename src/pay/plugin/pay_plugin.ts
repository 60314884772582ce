import { payChannel, payEvents } from "@/channels/pay";
import { monitorBalanceRechargeResult } from "@/common/manager/gauntry_monitor_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  type IAPPayResult,
  iapPayResultOf,
  type IAPPayState,
  iapPayStateOf,
  type PayResult,
  payResultOf,
} from "@/common/model/pay_result";
import { onQZEvent } from "@/common/util/applog";
import { Alog } from "@/packages/zr_alog/alog";
import { uploadAlog } from "@/packages/zr_monitor/monitor";
import type { PayPlatform } from "@/pay/model/pay_platform";
import type { Product } from "@/pay/model/product";
import { asText, isMap } from "@/toolkit/json";
import { Stream, type Subscription } from "@/toolkit/stream";
import { elapsedSince, Timer } from "@/toolkit/timer";

const tag = "PayPlugin";
/** The service needs a moment until a purchase is in the balance. */
const bookingTime = 500;

/** An order of a payment platform. */
interface PayParams {
  orderID: string;
  amount: string;
  timeStamp: string;
}

export interface IAPPayResponse {
  resultType: IAPPayResult;
  msg?: string | undefined;
}

interface Purchase {
  product: Product;
  /** The store's ids of all products on offer. */
  iapIDs: string[];
  courseId?: string | undefined;
  enterFrom: string;
}

// The entry point sends this spelling, the statistics know the right one.
const fromBalancePage = "mine_banlance";

/** The host's payments. */
export class PayPlugin {
  static readonly instance = new PayPlugin();

  private states: Subscription | undefined;

  /** How far purchases in the phone's store have come. */
  readonly onIAPPayStateChanged: Stream<IAPPayState> = new Stream({
    onListen: () => {
      this.states = payEvents.stream.listen(
        (value) => this.onIAPPayStateChanged.add(iapPayStateOf(value)),
        (error) => this.onIAPPayStateChanged.addError(error),
      );
    },
    onCancel: () => this.states?.cancel(),
  });

  private constructor() {}

  async pay(params: PayParams, payPlatform: PayPlatform): Promise<PayResult> {
    const reply = await payChannel.invoke("pay", {
      payParams: { ...params, payType: payPlatform },
    });
    void Alog.info(tag, `pay result:${reply}`);
    const result = payResultOf(reply);
    if (result !== "success" && result !== "cancel") uploadChargeFailLog();
    if (result === "success") UserAccountManager.instance.updateUserBalance();
    return result;
  }

  async buyIAPProduct(purchase: Purchase): Promise<IAPPayResponse> {
    const start = performance.now();
    const response = await this.buy(purchase);
    const { resultType } = response;
    const { product, courseId, enterFrom } = purchase;
    onQZEvent("confirm_charge", {
      extMap: {
        enter_from: enterFrom === fromBalancePage ? "mine_balance" : "course_order",
        stay_time: elapsedSince(start),
        payWay: "IAP",
        amount: product.amount,
        course_id: courseId,
        result: resultType,
      },
    });
    if (resultType !== "success" && resultType !== "cancel") uploadChargeFailLog();
    monitorBalanceRechargeResult(resultType, product.amount);
    if (resultType === "success" || resultType === "in_verify") {
      Timer.once(bookingTime, () => UserAccountManager.instance.updateUserBalance());
    }
    return response;
  }

  /** Whether the store holds purchases that were never verified. */
  async checkHasUnverifiedIAPTransactions(): Promise<boolean> {
    return (await payChannel.invoke("checkHasUnverifiedIAPTransactions")) === true;
  }

  private async buy(purchase: Purchase): Promise<IAPPayResponse> {
    const { product, iapIDs, courseId, enterFrom } = purchase;
    const states = this.onIAPPayStateChanged.listen((state) => {
      if (state !== "show_auth_view") return;
      onQZEvent("risk_msg", { extMap: { enter_from: enterFrom } });
    });
    try {
      const reply = await payChannel.invoke("buyIAPProduct", {
        iapID: product.iapId ?? null,
        productID: product.id ?? null,
        iapIDs,
        amount: product.amount ?? null,
        useMVPay: SettingManager.instance.useMVPay,
        courseID: enterFrom === fromBalancePage ? null : (courseId ?? null),
      });
      return responseOf(reply);
    } finally {
      states.cancel();
    }
  }
}

function responseOf(reply: unknown): IAPPayResponse {
  if (!isMap(reply)) return { resultType: "qz_create_order_error", msg: "充值失败" };
  return { resultType: iapPayResultOf(reply.resultType), msg: asText(reply.msg) };
}

function uploadChargeFailLog(): void {
  const now = Date.now();
  void uploadAlog("充值失败日志上传", now - 3_600_000, now);
}
