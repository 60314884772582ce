import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { NotificationCenter } from "@/common/util/notification_center";
import { yuan } from "@/common/util/number_text";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Counter } from "@/word/component/finish_parts";

interface ScholarshipCounterProps {
  /** What is known to be newer than the learner's record, in fen. */
  known?: number | undefined;
  size: number;
  enterFrom: string;
}

/** What the learner has earned until now. */
export class ScholarshipCounter extends SafeState<ScholarshipCounterProps> {
  private newest = this.props.known;

  protected override initState(): void {
    super.initState();
    if (this.isFront) void this.fetch();
    NotificationCenter.instance.addObserverWithName(
      this,
      "balanceChangeWhenNotLogin",
      () => void this.fetch(),
    );
  }

  protected override frontChanged(isFront: boolean): void {
    if (isFront) void this.fetch();
  }

  private async fetch(): Promise<void> {
    const money = await UserAccountManager.instance.getUserBalance();
    this.setState(() => {
      if (typeof money !== "string") this.newest = money.scholarship;
    });
  }

  protected build(): ReactNode {
    const { size, enterFrom } = this.props;
    const scholarship = this.newest ?? UserAccountManager.instance.user?.scholarship ?? 0;
    const wallet = { viewType: BalanceViewType.scholarship, enterFrom };
    return (
      <Counter
        value={yuan(scholarship)}
        label="奖学金"
        size={size}
        onTap={() => void openPage(pages.BalancePage(wallet))}
      />
    );
  }
}
