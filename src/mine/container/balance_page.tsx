import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { dark } from "@/common/constant/colors";
import type { Money } from "@/common/manager/account_money";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { yuan } from "@/common/util/number_text";
import { BalanceRechargeWidget } from "@/mine/component/balance_recharge_widget";
import { BalanceScholarshipWidget } from "@/mine/component/balance_scholarship_widget";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { currencyUnit } from "@/pay/util/currency_unit";
import { Curves } from "@/toolkit/animation";
import { Box, Column, Row } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface BalancePageArgs {
  viewType: BalanceViewType;
  enterFrom: string;
  /** What the opener shows. */
  initBalance?: number | undefined;
  initScholarship?: number | undefined;
}

const groundColor = 0xfff8e71c;
const turnTime = 200;

/** What the learner has, and how it grows. */
export class BalancePage extends SafeState<BalancePageArgs> {
  private readonly pager = new ViewKey<Pager>();
  private readonly isLogin = UserAccountManager.instance.isLogin;
  private current: BalanceViewType = this.props.viewType;
  /** In fen; undefined until they are known. */
  private balance = this.props.initBalance ?? UserAccountManager.instance.user?.balance;
  private scholarship = this.props.initScholarship ?? UserAccountManager.instance.user?.scholarship;

  protected override initState(): void {
    super.initState();
    if (this.current === BalanceViewType.scholarship) this.reportScholarship();
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", () => {
      const { user } = UserAccountManager.instance;
      this.show(user?.balance, user?.scholarship);
    });
    for (const name of ["balanceChangeWhenNotLogin", "buyOrRedeemCourse"] as const) {
      center.addObserverWithName(this, name, () => void this.loadBalance());
    }
    void this.tellOfNews();
  }

  /** The opener may show what a guest had before. */
  private async tellOfNews(): Promise<void> {
    const money = await this.loadBalance();
    const { initBalance, initScholarship } = this.props;
    if (!money || this.isLogin) return;
    if (money.balance === initBalance && money.scholarship === initScholarship) return;
    NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
  }

  private async loadBalance(): Promise<Money | undefined> {
    const money = await UserAccountManager.instance.getUserBalance(() => this.mounted);
    if (typeof money === "string") return undefined;
    this.show(money.balance, money.scholarship);
    return money;
  }

  private show(balance: number | undefined, scholarship: number | undefined): void {
    this.setState(() => {
      this.balance = balance;
      this.scholarship = scholarship;
    });
  }

  private reportScholarship(): void {
    onQZEvent("enter_red_packet_page", { extMap: { enterFrom: this.props.enterFrom } });
  }

  private turnTo(index: number): void {
    if (index === this.current) return;
    const curve = Curves.easeInOut;
    void this.pager.state?.animateToPage(index, { duration: turnTime, curve });
  }

  private onPageChanged(index: number): void {
    this.setState(() => (this.current = index));
    if (index === BalanceViewType.scholarship) this.reportScholarship();
  }

  private openBills(): void {
    void Alog.info("BalancePageTag", "前往明细页面");
    const page = pages.BalanceDetailPage({ viewType: this.current });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    const bills = (
      <SimpleButton minWidth={44} padding={{ horizontal: 16 }} onPressed={() => this.openBills()}>
        <Text size={17} color={dark}>
          明细
        </Text>
      </SimpleButton>
    );
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar
          context={this.context}
          title="我的账户"
          backgroundColor={groundColor}
          actions={bills}
        />
        {this.buildOverview()}
        <Box flex={1} padding={{ bottom: this.padding.bottom }}>
          <Pager
            viewKey={this.pager}
            itemCount={2}
            initialPage={this.props.viewType}
            keep={1}
            onPageChanged={(index) => this.onPageChanged(index)}
            itemBuilder={(index) =>
              index === BalanceViewType.balance ? (
                <Box height="100%" color={0xffffffff}>
                  <BalanceRechargeWidget />
                </Box>
              ) : (
                <Box height="100%" color={0xfff7f7f7}>
                  <BalanceScholarshipWidget />
                </Box>
              )
            }
          />
        </Box>
      </Column>
    );
  }

  private buildOverview(): ReactNode {
    const unit = currencyUnit();
    if (SettingManager.instance.reviewModeEnabled) {
      return (
        <Column
          cross="start"
          color={groundColor}
          padding={{ left: 15, top: 24, bottom: 15 }}
          gap={9}
        >
          <Text size={15} color={dark}>
            余额
          </Text>
          <Amount fen={this.balance} unit={unit} size={50} />
        </Column>
      );
    }
    return (
      <Row role="tablist" color={groundColor} padding={{ top: 24 }}>
        {this.buildTab(BalanceViewType.balance, "学习币", this.balance, unit)}
        {this.buildTab(BalanceViewType.scholarship, "奖学金", this.scholarship, "元")}
      </Row>
    );
  }

  private buildTab(
    type: BalanceViewType,
    label: string,
    fen: number | undefined,
    unit: string,
  ): ReactNode {
    const isSelected = type === this.current;
    return (
      <Tap
        role="tab"
        selected={isSelected}
        feedback={false}
        flex={1}
        onTap={() => this.turnTo(type)}
      >
        <Column gap={10} padding={{ bottom: 5 }}>
          <Text size={15} color={dark}>
            {label}
          </Text>
          <Amount fen={fen} unit={unit} size={30} />
          <Box width={30} height={3} radius={1.5} color={isSelected ? dark : undefined} />
        </Column>
      </Tap>
    );
  }
}

function Amount({ fen, unit, size }: { fen: number | undefined; unit: string; size: number }) {
  return (
    <Row gap={6} cross="baseline">
      <Text family="DINCondensed" weight={700} size={size} lineHeight={1} color={dark}>
        {fen === undefined ? "-" : yuan(fen)}
      </Text>
      <Text size={15} weight={600} color={dark}>
        {unit}
      </Text>
    </Row>
  );
}
