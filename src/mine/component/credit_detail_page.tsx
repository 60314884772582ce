/*
 * Lists the learner's points by day and loads them one year at a time, going backwards. Each
 * successful request moves the end of the next period back and appends its days, while a failed
 * one leaves the end alone, so trying again covers the same year. The same method serves the first
 * load, the retry and the loading of more. The status covers the whole page while there are no
 * days; after that the list stays and failures appear as a toast.
 */
import type { ReactNode } from "react";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { SectionListView } from "@/common/component/section_list_view";
import { QZToast } from "@/common/component/toast";
import { dark, grey, pale, yellow } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import type { PageStatus } from "@/common/util/page_status";
import { formatWithdrawDateTime } from "@/im/util/date_format_utils";
import type { CreditDetail, CreditDetailItem } from "@/mine/model/credit_detail";
import { getCreditDetail } from "@/mine/util/credit_http_util";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/**
 * In milliseconds, without regard to leap days. As a head start for the first end, a twelfth of it
 * is about 30 days.
 */
const year = 365 * 24 * 3600 * 1000;

/** Where the learner's points came from and went to, a year at a time. */
export class CreditDetailPage extends SafeState {
  private status: PageStatus = "loading";
  /**
   * Grows at the end alone, and its positions serve as the section numbers of the list.
   */
  private readonly days: CreditDetail[] = [];
  /** The end of the year to ask for next. The phone's clock may be behind the service's. */
  private toDate = new Date(Date.now() + year / 12);
  private isLoading = false;

  protected override initState(): void {
    super.initState();
    onQZEvent("score_detail", { extMap: { type: "score" } });
    void this.loadDetailData();
  }

  private async loadDetailData(): Promise<void> {
    // A second request during the first would ask for the same year, as toDate has not moved yet,
    // and its days would be listed twice.
    if (this.isLoading) return;
    const from = new Date(this.toDate.getTime() - year);
    this.setState(() => {
      this.isLoading = true;
      // With days on the screen the status stays as it is, or the list would give way to the
      // indicator whenever more is loaded.
      if (this.days.length === 0) this.status = "loading";
    });
    const days = await getCreditDetail(from, this.toDate);
    this.setState(() => {
      this.isLoading = false;
      // A string is the failure's message. Returning before toDate is changed makes the next call
      // ask for this year again.
      if (typeof days === "string") {
        if (this.days.length === 0) this.status = "error";
        else QZToast.showToast(days);
        return;
      }
      // Also moves for a year without entries. Otherwise a tap on the empty page would ask for
      // that year forever and never reach older points.
      this.toDate = from;
      this.days.push(...days);
      // Looks at all days so far, so an empty year after a full one keeps the list on the screen.
      this.status = this.days.length > 0 ? "success" : "emptyData";
    });
  }

  protected build(): ReactNode {
    return (
      <StatusView
        status={this.status}
        load={() => void this.loadDetailData()}
        empty={EmptyDataSetWidget.emptyDataAllTouchable}
        build={() => this.buildDays()}
      />
    );
  }

  private buildDays(): ReactNode {
    // A section that does not exist counts as one without rows, so the builders below need no
    // check of their own for it.
    const itemsOf = (section: number) => this.days[section]?.bonusPoint ?? [];
    return (
      <SectionListView
        numberOfSections={this.days.length}
        numberOfRowsInSection={(section) => itemsOf(section).length}
        grouped={false}
        headerBuilder={(section) => {
          const day = this.days[section];
          return day && <DayHeader date={day.date} isFirst={section === 0} />;
        }}
        itemBuilder={(section, row) => {
          const item = itemsOf(section)[row];
          // With three items this is row 2. The last row is drawn taller to make room before the
          // next day.
          const isLast = row === itemsOf(section).length - 1;
          return item && <PointsRow key={row} item={item} isLast={isLast} />;
        }}
        hasMore
        isLoadingMore={this.isLoading}
        loadMore={() => void this.loadDetailData()}
      />
    );
  }
}

/**
 * Draws the dot of a timeline with a line above and below. On the first day the upper line is
 * white instead of left out, so the dot stays in the middle.
 */
function DayHeader({ date, isFirst }: { date: Date; isFirst: boolean }) {
  return (
    <Row height={28} gap={12} padding={{ horizontal: 20 }}>
      <Column width={8} height="100%">
        <Box width={1} flex={1} color={isFirst ? 0xffffffff : pale} />
        <Box width={8} height={8} radius={4} color={yellow} />
        <Box width={1} flex={1} color={pale} />
      </Column>
      <Text size={14} weight={600} color={dark}>
        {formatWithdrawDateTime(date)}
      </Text>
    </Row>
  );
}

/**
 * The last row is 48 high but its content stays at 36. The other 12 belong to the line alone,
 * which so reaches the next day's header without a gap.
 */
function PointsRow({ item, isLast }: { item: CreditDetailItem; isLast: boolean }) {
  // A plus is added for gains, while a negative number brings its own sign: 30 shows as "+30 分",
  // -5 as "-5 分" and 0 as "0 分".
  const { name, amount } = item;
  return (
    <Row height={isLast ? 48 : 36} cross="stretch" gap={12} padding={{ horizontal: 20 }}>
      <Column width={8}>
        <Box width={1} flex={1} color={pale} />
      </Column>
      <Row flex={1} height={36} main="between" gap={12}>
        <Box flex={1}>
          <Text size={15} color={dark} maxLines={1}>
            {name}
          </Text>
        </Box>
        <Text size={15} color={grey}>
          {`${amount > 0 ? "+" : ""}${amount} 分`}
        </Text>
      </Row>
    </Row>
  );
}
