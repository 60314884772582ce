import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import type { IAPPayState } from "@/common/model/pay_result";
import { Alog } from "@/packages/zr_alog/alog";
import { PaySuccessView } from "@/pay/component/pay_success_view";
import { PayPlugin } from "@/pay/plugin/pay_plugin";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

const successTime = 2000;

const stateTexts: Partial<Record<IAPPayState, string>> = {
  request_products: "获取商品列表...",
  create_order: "创建订单",
  in_transaction: "购买中...",
  verify_transaction: "验证订单...",
};

/** Shows how far a purchase in the phone's store has come, until the subscription is cancelled. */
export function showPurchaseStates(): Subscription {
  return PayPlugin.instance.onIAPPayStateChanged.listen(
    (state) => {
      const text = stateTexts[state];
      if (text) QZToast.showProgressHud(text);
      else QZToast.dismissHud();
    },
    () => {},
  );
}

/** A panel in which something is paid, one payment at a time. */
export abstract class PayDialog<P extends object> extends SafeState<P> {
  private isPaid = false;
  private isPaying = false;
  private readonly subscriptionsOfPayment: Subscription[] = [];

  protected abstract buildPayContent(): ReactNode;

  protected override initState(): void {
    super.initState();
    this.subscriptionsOfPayment.push(
      platform.lifecycleChanges.listen((state) => {
        // The learner may come back from the payment app without having paid.
        if (state === "resumed") this.isPaying = false;
      }),
    );
    if (platform.isIOS) this.subscriptionsOfPayment.push(showPurchaseStates());
  }

  protected async pay(action: () => Promise<void>): Promise<void> {
    void Alog.info("QZPay", `tap pay, enable:${!this.isPaying}`);
    if (this.isPaying || this.isPaid) return;
    this.isPaying = true;
    try {
      await action();
    } finally {
      this.isPaying = false;
    }
  }

  protected showPaySuccessView(): void {
    this.setState(() => (this.isPaid = true));
    this.own(Timer.once(successTime, () => this.context.route?.close()));
  }

  protected build(): ReactNode {
    return this.isPaid ? <PaySuccessView /> : this.buildPayContent();
  }

  protected override dispose(): void {
    for (const subscription of this.subscriptionsOfPayment) subscription.cancel();
    super.dispose();
  }
}
