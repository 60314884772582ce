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
  private scholarship = this.props.known ?? 0;

  protected override initState(): void {
    super.initState();
    if (this.props.known === undefined) this.read();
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

  private read(): void {
    const { user } = UserAccountManager.instance;
    this.setState(() => (this.scholarship = user?.scholarship ?? this.scholarship));
  }

  private async fetch(): Promise<void> {
    const money = await UserAccountManager.instance.getUserBalance();
    if (typeof money === "string") this.read();
    else this.setState(() => (this.scholarship = money.scholarship));
  }

  protected build(): ReactNode {
    const { size, enterFrom } = this.props;
    const wallet = { viewType: BalanceViewType.scholarship, enterFrom };
    return (
      <Counter
        value={yuan(this.scholarship)}
        label="奖学金"
        size={size}
        onTap={() => void openPage(pages.BalancePage(wallet))}
      />
    );
  }
}
