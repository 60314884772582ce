import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SafeState } from "@/common/component/safe_state";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { CreditDetailPage } from "@/mine/component/credit_detail_page";
import { CreditWithdrawDetailPage } from "@/mine/component/credit_withdraw_detail_page";
import { Curves } from "@/toolkit/animation";
import { Box, Column, Row } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const titles = ["积分明细", "提现明细"];

/** The history of the points, and of the withdrawals for those who may withdraw. */
export class CreditDetailContainerPage extends SafeState {
  private readonly pager = new ViewKey<Pager>();
  private currentIndex = 0;
  /** Once both have been seen, neither loads again. */
  private keepsBoth = false;

  protected override initState(): void {
    super.initState();
    // The profile may come after the page.
    const events = NotificationCenter.instance;
    this.own(events.addObserverForName("accountInfoChange", this.updateUI));
  }

  private select(index: number): void {
    if (index === this.currentIndex) return;
    this.setState(() => (this.currentIndex = index));
    void this.pager.state?.animateToPage(index, { duration: 200, curve: Curves.easeInOut });
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="明细" />
        {UserAccountManager.instance.curUserCanWithdraw ? (
          this.buildBoth()
        ) : (
          <Box flex={1}>
            <CreditDetailPage />
          </Box>
        )}
      </Column>
    );
  }

  private buildBoth(): ReactNode {
    return (
      <>
        <Row role="tablist" main="center" gap={83} padding={{ top: 8 }}>
          {titles.map((title, index) => this.buildTitle(title, index))}
        </Row>
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            itemCount={titles.length}
            keep={this.keepsBoth ? 1 : 0}
            onPageChanged={(index) =>
              this.setState(() => {
                this.currentIndex = index;
                this.keepsBoth = true;
              })
            }
            itemBuilder={(index) =>
              index === 0 ? <CreditDetailPage /> : <CreditWithdrawDetailPage />
            }
          />
        </Box>
      </>
    );
  }

  private buildTitle(title: string, index: number): ReactNode {
    const isSelected = index === this.currentIndex;
    return (
      <Tap key={title} role="tab" selected={isSelected} onTap={() => this.select(index)}>
        <Column gap={4}>
          <Text size={16} weight={isSelected ? QZFonts.medium : 400} color={dark}>
            {title}
          </Text>
          <Box width={18} height={4} color={isSelected ? dark : undefined} />
        </Column>
      </Tap>
    );
  }
}
