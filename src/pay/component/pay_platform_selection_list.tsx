import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { light } from "@/common/constant/colors";
import { SharePlugin } from "@/common/plugin/share_plugin";
import { PayPlatform } from "@/pay/model/pay_platform";
import { getDefaultPayWay } from "@/pay/util/pay_cache_util";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const platforms = [
  { platform: PayPlatform.aliPay, logo: "images/ic_balance_alibaba.png", title: "支付宝支付" },
  { platform: PayPlatform.wx, logo: "images/ic_balance_weixin.png", title: "微信支付" },
];

interface PayPlatformSelectionListProps {
  /** Told at the start as well. */
  onPayPlatformSelected: (platform: PayPlatform) => void;
}

/** The ways to pay that the phone has. */
export class PayPlatformSelectionList extends SafeState<PayPlatformSelectionListProps> {
  private rows = platforms;
  private selected = PayPlatform.aliPay;

  protected override initState(): void {
    super.initState();
    void this.readPreference();
    void this.checkWeChat();
  }

  private async readPreference(): Promise<void> {
    const preferred = await getDefaultPayWay();
    if (this.rows.some(({ platform }) => platform === preferred)) this.select(preferred);
  }

  private async checkWeChat(): Promise<void> {
    const hasWeChat = await SharePlugin.instance.checkIfAppInstalled("wechat").catch(() => true);
    if (hasWeChat || !this.mounted) return;
    this.rows = platforms.slice(0, 1);
    this.select(PayPlatform.aliPay);
  }

  private select(platform: PayPlatform): void {
    this.setState(() => (this.selected = platform));
    this.props.onPayPlatformSelected(platform);
  }

  protected build(): ReactNode {
    return (
      <Column cross="stretch">
        {this.rows.map(({ platform, logo, title }) => {
          const isSelected = platform === this.selected;
          return (
            <Tap
              key={platform}
              role="radio"
              selected={isSelected}
              label={title}
              onTap={() => this.select(platform)}
            >
              <Row padding={{ vertical: 12 }} gap={9}>
                <Image name={logo} width={15} height={15} />
                <Box flex={1}>
                  <Text size={15} weight={300}>
                    {title}
                  </Text>
                </Box>
                <RadioMark isSelected={isSelected} />
              </Row>
            </Tap>
          );
        })}
      </Column>
    );
  }
}

function RadioMark({ isSelected }: { isSelected: boolean }) {
  if (isSelected) return <Image name="images/ic_radio_button_checked.png" width={15} height={15} />;
  const border = { width: 1, color: light };
  return <Box width={15} height={15} radius={7.5} color={0xffffffff} border={border} />;
}
