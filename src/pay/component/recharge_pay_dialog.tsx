import type { ReactNode } from "react";
import { dark } from "@/common/constant/colors";
import { yuan } from "@/common/util/number_text";
import { PayDialog } from "@/pay/component/pay_dialog";
import { PayPlatformSelectionList } from "@/pay/component/pay_platform_selection_list";
import { PayCloseButton } from "@/pay/component/pay_success_view";
import { recharge } from "@/pay/manager/recharge_executor";
import { PayPlatform } from "@/pay/model/pay_platform";
import type { Payment } from "@/pay/model/payment";
import { PayEventUtil } from "@/pay/util/pay_event_util";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

interface RechargePayDialogProps {
  rechargeAmount: number;
  enterFrom: string;
}

/** Tops the balance up through a payment platform. */
export class RechargePayDialog extends PayDialog<RechargePayDialogProps> {
  private payPlatform = PayPlatform.aliPay;

  protected override initState(): void {
    PayEventUtil.clickOrderNow(this.props.enterFrom);
    super.initState();
  }

  private async confirm(payment: Payment): Promise<void> {
    const { rechargeAmount: amount, enterFrom } = this.props;
    const orderTitle = "Mirelo英语学习币充值";
    const order = { amount, orderTitle, payPlatform: this.payPlatform, enterFrom };
    if ((await recharge(order, payment)) === "success") this.showPaySuccessView();
  }

  protected buildPayContent(): ReactNode {
    const { bottom } = this.padding;
    return (
      <Stack
        width={this.context.screen.width}
        color={0xffffffff}
        radius={[16, 16, 0, 0]}
        padding={{ horizontal: 16, top: 15, bottom: 24 + bottom }}
      >
        <Column cross="stretch">
          <Text size={15} color={dark} align="center">
            支付金额
          </Text>
          <Box padding={{ top: 9, bottom: 33 }}>
            <Text family="DINCondensed" weight={700} size={36} align="center">
              {`¥${yuan(this.props.rechargeAmount)}`}
            </Text>
          </Box>
          <PayPlatformSelectionList
            onPayPlatformSelected={(payPlatform) => (this.payPlatform = payPlatform)}
          />
          <Box height={40} />
          {this.buildPayButton((payment) => this.confirm(payment))}
        </Column>
        <PayCloseButton onTap={() => this.context.route?.close()} />
      </Stack>
    );
  }
}
