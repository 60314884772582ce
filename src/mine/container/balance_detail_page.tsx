/*
 * Lists the changes of two balances, each on its own page of a pager with tabs above, and opens
 * what a tapped bill belongs to. `loadData` fills `bills` and `status`, and `StatusView` picks by
 * the status what is drawn. A tab only sets the pager moving; the pager's report of the new page
 * then changes `current`, so taps and swipes mark the tab in the same way. In review mode there
 * are no tabs and only the first list.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, pale } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import type { Bill } from "@/common/model/bill";
import { yuan } from "@/common/util/number_text";
import type { PageStatus } from "@/common/util/page_status";
import { gotoChallengePageById } from "@/common/util/upper_services";
import { courseIdOf } from "@/course/manager/course_manager";
import { gotoCourseDetailPage } from "@/course/util/tools";
import { Curves } from "@/toolkit/animation";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { Pager } from "@/toolkit/pager";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface BalanceDetailPageArgs {
  viewType: BalanceViewType;
}

/**
 * In the order of the values of `BalanceViewType`, which serve as index here, as page of the pager
 * and as place in `bills`.
 */
const titles = ["学习币", "奖学金"];
const turnTime = 200;

/** Every change of the balance and of the scholarship. */
export class BalanceDetailPage extends SafeState<BalanceDetailPageArgs> {
  private readonly pager = new ViewKey<Pager>();
  /**
   * Read once, so the tabs cannot come or go while the page is open. It has to stand above
   * `current`, whose first value depends on it, since fields are set in the order they are
   * written.
   */
  private readonly hasTabs = !SettingManager.instance.reviewModeEnabled;
  /**
   * Without tabs the pager has a single page, so the wish for the scholarship is ignored.
   */
  private current = this.hasTabs ? this.props.viewType : BalanceViewType.balance;
  private status: PageStatus = "loading";
  /**
   * Empty until a load succeeds, then two lists, the balance first. Either of them may be empty
   * itself, and that still counts as loaded.
   */
  private bills: Bill[][] = [];

  protected override initState(): void {
    super.initState();
    void this.loadData();
  }

  private async loadData(): Promise<void> {
    // A reload after a success leaves the lists on screen; only the first load and a retry after
    // an error show the loading state.
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    const bills = await UserAccountManager.instance.getUserBills();
    this.setState(() => {
      // A string in place of the bills means that they could not be had, and the old lists are
      // kept. The status below therefore becomes an error only if no load has succeeded before;
      // after an earlier success it stays as it was.
      if (typeof bills !== "string") this.bills = [bills.balance, bills.scholarship];
      this.status = this.bills.length === 0 ? "error" : "success";
    });
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="明细" />
        <Box flex={1} padding={{ bottom: this.padding.bottom }}>
          <StatusView
            status={this.status}
            load={() => void this.loadData()}
            progressColor={0xffd1d1d1}
            build={() => this.buildContent()}
          />
        </Box>
      </Column>
    );
  }

  private buildContent(): ReactNode {
    // With one page instead of two, the scholarship cannot be reached by a swipe either.
    return (
      <Column height="100%" cross="stretch">
        {this.hasTabs && this.buildTabs()}
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            itemCount={this.hasTabs ? titles.length : 1}
            initialPage={this.current}
            onPageChanged={(index) => this.setState(() => (this.current = index))}
            itemBuilder={(index) => this.buildBills(this.bills[index] ?? [])}
          />
        </Box>
      </Column>
    );
  }

  private buildTabs(): ReactNode {
    return (
      <>
        <Hairline color={pale} />
        <Row role="tablist" height={53} main="center">
          {this.buildTab(BalanceViewType.balance)}
          <Box width={1} height={15} color={dark} />
          {this.buildTab(BalanceViewType.scholarship)}
        </Row>
        <Hairline color={pale} />
      </>
    );
  }

  private buildTab(type: BalanceViewType): ReactNode {
    // The bar of 3 below the title is there for both tabs and only coloured for the selected one,
    // so nothing moves on a change. The padding of 3 on top evens it out and keeps the title in
    // the middle.
    const isSelected = type === this.current;
    const curve = Curves.easeInOut;
    return (
      <Tap
        role="tab"
        selected={isSelected}
        flex={1}
        height="100%"
        onTap={() => void this.pager.state?.animateToPage(type, { duration: turnTime, curve })}
      >
        <Column height="100%" padding={{ top: 3 }}>
          <Box flex={1} align="center">
            <Text size={15} weight={isSelected ? 600 : 400} color={dark}>
              {titles[type]}
            </Text>
          </Box>
          <Box width={90} height={3} color={isSelected ? dark : undefined} />
        </Column>
      </Tap>
    );
  }

  /**
   * An arrow function in a field, since `ListRows` gets it bare and it still needs `this`.
   */
  private readonly buildBill = (bill: Bill): ReactNode => (
    <BillWidget bill={bill} onTap={() => this.openSubject(bill)} />
  );

  /** The lesson, challenge or course that the money went to or came from. */
  private openSubject({ action, lessonId, courseId }: Bill): void {
    // Actions 2 and 3 both carry a lesson's id, but 2 has to find the course of that lesson first,
    // while 3 opens the challenge with the id directly. Action 6 brings the id of the course
    // itself. With any other action, or when the id needed is missing, the tap does nothing.
    if (action === 2 && lessonId) {
      void this.openCourseOf(lessonId);
    } else if (action === 3 && lessonId) {
      const options = { enterFrom: "mine_banlance", intentChallenge: false };
      void gotoChallengePageById(lessonId, options);
    } else if (action === 6 && courseId) {
      void gotoCourseDetailPage(courseId);
    }
  }

  private async openCourseOf(lessonId: string): Promise<void> {
    // The lookup may take a while, and the check after it comes before both outcomes. A page that
    // is no longer on top thus opens no course and shows no toast.
    const courseId = await courseIdOf(lessonId);
    // The learner may have gone elsewhere.
    if (!this.context.route?.isCurrent) return;
    // A lesson for which no course id came back is reported as a network error.
    if (courseId) void gotoCourseDetailPage(courseId);
    else QZToast.showNetworkErrorToast();
  }

  private buildBills(bills: readonly Bill[]): ReactNode {
    // Pressing the notice loads both lists again, not just the empty one.
    if (bills.length === 0) {
      return <EmptyDataSetWidget.emptyData onPressed={() => this.loadData()} />;
    }
    // Rows are keyed by their place, so two bills that look alike do not clash. After a reload
    // with a new bill at the top, the first key stands for that new bill.
    return (
      <ScrollView height="100%">
        <ListRows items={bills} keyOf={(_, index) => index} itemBuilder={this.buildBill} />
      </ScrollView>
    );
  }
}

function BillWidget({ bill, onTap }: { bill: Bill; onTap: () => void }) {
  const { amount, desc = "", lessonName, actionTime } = bill;
  // Zero is not below 0, so it is drawn like money received, in blue and with a plus.
  const color = amount < 0 ? dark : 0xff2a4dff;
  // The sign is a text of its own, so the amount is passed on without it: -500 gives "-" and
  // `yuan(500)`, where the bare amount would bring a second minus. The name of the lesson goes on
  // a line of its own below the description, which is why the title may have two lines.
  return (
    <>
      <CustomizedListTile
        height={null}
        contentPadding={{ horizontal: 15, vertical: 11 }}
        title={lessonName ? `${desc}\n${lessonName}` : desc}
        titleMaxLines={2}
        titleStyle={{ size: 15, color: dark }}
        subtitle={actionTime}
        accessoryView={
          <Row gap={6}>
            <Text size={24} weight={600} color={color}>
              {amount < 0 ? "-" : "+"}
            </Text>
            <Text family="DINCondensed" weight={700} size={24} color={color}>
              {yuan(Math.abs(amount))}
            </Text>
          </Row>
        }
        onTap={onTap}
      />
      <Hairline margin={{ horizontal: 15 }} color={pale} />
    </>
  );
}
