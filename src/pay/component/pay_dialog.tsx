import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import type { IAPPayState } from "@/common/model/pay_result";
import { Alog } from "@/packages/zr_alog/alog";
import { PaySuccessView } from "@/pay/component/pay_success_view";
import { Payment } from "@/pay/model/payment";
import { PayPlugin } from "@/pay/plugin/pay_plugin";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

const readingTime = 500;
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
  private isRead = false;
  private isPaid = false;
  private readonly payments = new Set<Payment>();

  protected abstract buildPayContent(): ReactNode;

  protected override initState(): void {
    super.initState();
    // The button comes up where the panel was opened: the second tap there must not pay.
    this.context.route?.animation.addStatusListener((status) => {
      if (status !== "completed") return;
      this.own(Timer.once(readingTime, () => this.setState(() => (this.isRead = true))));
    });
    this.own(
      platform.lifecycleChanges.listen((state) => {
        if (state === "resumed") this.giveUpPayments();
      }),
    );
    if (platform.isIOS) this.own(showPurchaseStates());
  }

  /** The learner may come back from the payment app without having paid. */
  private giveUpPayments(): void {
    this.setState(() => {
      for (const payment of this.payments) payment.isGivenUp ||= payment.isWithHost;
    });
  }

  private get canPay(): boolean {
    const isPaying = [...this.payments].some(({ isUnderWay }) => isUnderWay);
    return this.isRead && !isPaying && !this.isPaid;
  }

  private async pay(action: (payment: Payment) => Promise<void>): Promise<void> {
    const { canPay } = this;
    void Alog.info("QZPay", `tap pay, enable:${canPay}`);
    if (!canPay) return;
    const payment = new Payment();
    this.setState(() => this.payments.add(payment));
    try {
      await action(payment);
    } finally {
      this.setState(() => this.payments.delete(payment));
    }
  }

  protected showPaySuccessView(): void {
    this.setState(() => (this.isPaid = true));
    this.own(Timer.once(successTime, () => this.context.route?.close()));
  }

  protected buildPayButton(action: (payment: Payment) => Promise<void>): ReactNode {
    return (
      <CustomizedButton.mainYellowStyle
        title="确认支付"
        enabled={this.canPay}
        alwaysTouchable
        onTap={() => void this.pay(action)}
      />
    );
  }

  protected build(): ReactNode {
    return this.isPaid ? <PaySuccessView /> : this.buildPayContent();
  }
}
