import type { ReactNode } from "react";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import type { IAPPayState } from "@/common/model/pay_result";
import { Alog } from "@/packages/zr_alog/alog";
import { PaySuccessView } from "@/pay/component/pay_success_view";
import { Payment } from "@/pay/model/payment";
import { PayPlugin } from "@/pay/plugin/pay_plugin";
import { paymentPending } from "@/pay/util/outcome_text";
import { Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

const readingTime = 500;
const successTime = 2000;

const stateTexts: Partial<Record<IAPPayState, string>> = {
  request_products: "获取商品列表...",
  create_order: "创建订单",
  in_transaction: "购买中...",
  verify_transaction: "验证订单...",
};

/** Shows how far a purchase in the phone's store has come. Answers how to end that. */
export function showPurchaseStates(firstText = "", options: { modal?: boolean } = {}): () => void {
  let hideHud = () => {};
  const show = (text = "") => {
    hideHud();
    hideHud = text ? QZToast.showProgressHud(text, options) : () => {};
  };
  show(firstText);
  const states = PayPlugin.instance.onIAPPayStateChanged.listen(
    (state) => {
      // It is an earlier purchase that can be verified meanwhile.
      if (state !== "verified_in_background") show(stateTexts[state]);
    },
    () => {},
  );
  return () => {
    states.cancel();
    hideHud();
  };
}

/** It can last: the answer to a payment may be lost, and is then found out. */
function Pending() {
  return (
    <Row main="center" gap={8}>
      <CustomActivityIndicator radius={8} lineWidth={2} lineColor={grey} />
      <Text size={16} weight={QZFonts.medium} color={grey}>
        {paymentPending}
      </Text>
    </Row>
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
    // They are of a purchase begun elsewhere, whose end nobody may tell here.
    if (platform.isIOS) this.own(showPurchaseStates("", { modal: false }));
  }

  /** The learner may come back from the payment app without having paid. */
  private giveUpPayments(): void {
    this.setState(() => {
      for (const payment of this.payments) payment.isGivenUp ||= payment.isWithHost.value;
    });
  }

  private get isPaying(): boolean {
    return [...this.payments].some(({ isUnderWay }) => isUnderWay);
  }

  private get canPay(): boolean {
    return this.isRead && !this.isPaying && !this.isPaid;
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
        titleWidget={this.isPaying ? <Pending /> : undefined}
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
