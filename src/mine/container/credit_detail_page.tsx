import type { ReactNode } from "react";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { SafeState } from "@/common/component/safe_state";
import { SectionListView } from "@/common/component/section_list_view";
import { QZToast } from "@/common/component/toast";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import type { PageStatus } from "@/common/util/page_status";
import { formatWithdrawDateTime } from "@/im/utils/date_format_utils";
import type { CreditDetail, CreditDetailItem } from "@/mine/model/credit_detail";
import { onEnterCreditDetailPageEvent } from "@/mine/util/credit_event_util";
import { getCreditDetail } from "@/mine/util/credit_http_util";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

const year = 365 * 24 * 3600 * 1000;
const line = 0xffededed;

/** Where the learner's points came from and went to, a year at a time. */
export class CreditDetailPage extends SafeState {
  private status: PageStatus = "loading";
  private readonly days: CreditDetail[] = [];
  private toDate = new Date(new Date().setHours(23, 59, 59, 0));
  private isLoadingMore = false;

  private get fromDate(): Date {
    return new Date(this.toDate.getTime() - year);
  }

  protected override initState(): void {
    super.initState();
    onEnterCreditDetailPageEvent({ withdrawPage: false });
    this.loadDetailData();
  }

  private loadYearBefore(): void {
    this.toDate = this.fromDate;
    this.loadDetailData();
  }

  private loadDetailData(): void {
    this.setState(() => {
      if (this.days.length === 0) this.status = "loading";
      else this.isLoadingMore = true;
    });
    getCreditDetail({
      from: this.fromDate,
      to: this.toDate,
      onSuccess: (days) => {
        this.setState(() => {
          this.isLoadingMore = false;
          this.days.push(...days);
          this.status = this.days.length > 0 ? "success" : "emptyData";
        });
      },
      onFailure: (message) => void this.showFailure(message),
    });
  }

  private async showFailure(message: string): Promise<void> {
    if (!this.mounted) return;
    QZToast.showToast(message);
    this.setState(() => (this.isLoadingMore = false));
    if (this.days.length > 0) return;
    const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
    const isReachable = status !== NetworkStatus.notReachable;
    this.setState(() => (this.status = isReachable ? "emptyData" : "error"));
  }

  protected build(): ReactNode {
    if (this.status === "loading") {
      return (
        <Box height="100%" align="center">
          <CustomizedProgressIndicator />
        </Box>
      );
    }
    if (this.status === "error") {
      return <EmptyDataSetWidget.networkError onPressed={() => this.loadDetailData()} />;
    }
    if (this.status === "emptyData") {
      return (
        <EmptyDataSetWidget.emptyDataAllTouchableWithMessage
          message="暂无数据，点击屏幕刷新"
          onPressed={() => this.loadYearBefore()}
        />
      );
    }
    const itemsOf = (section: number) => this.days[section]?.bonusPoint ?? [];
    return (
      <SectionListView
        numberOfSections={this.days.length}
        numberOfRowsInSection={(section) => itemsOf(section).length}
        grouped={false}
        headerBuilder={(section) => (
          <DayHeader date={this.days[section]?.date} isFirst={section === 0} />
        )}
        itemBuilder={(section, row) => {
          const item = itemsOf(section)[row];
          const isLast = row === itemsOf(section).length - 1;
          return item && <PointsRow key={row} item={item} isLast={isLast} />;
        }}
        hasMore
        isLoadingMore={this.isLoadingMore}
        loadMore={() => this.loadYearBefore()}
      />
    );
  }
}

function DayHeader({ date = 0, isFirst }: { date: number | undefined; isFirst: boolean }) {
  return (
    <Row height={28} gap={12} padding={{ horizontal: 20 }}>
      <Column width={8} height="100%">
        <Box width={1} flex={1} color={isFirst ? 0xffffffff : line} />
        <Box width={8} height={8} radius={4} color={0xfffde234} />
        <Box width={1} flex={1} color={line} />
      </Column>
      <Text size={14} weight={600} color={0xff202020}>
        {formatWithdrawDateTime(new Date(date * 1000))}
      </Text>
    </Row>
  );
}

function PointsRow({ item, isLast }: { item: CreditDetailItem; isLast: boolean }) {
  const { name, amount = 0 } = item;
  return (
    <Row height={isLast ? 48 : 36} cross="stretch" gap={12} padding={{ horizontal: 20 }}>
      <Column width={8}>
        <Box width={1} flex={1} color={line} />
      </Column>
      <Row flex={1} height={36} main="between" gap={12}>
        <Box flex={1}>
          <Text size={15} color={0xff202020} maxLines={1}>
            {name}
          </Text>
        </Box>
        <Text size={15} color={0xff888888}>
          {`${amount > 0 ? "+" : ""}${amount} 分`}
        </Text>
      </Row>
    </Row>
  );
}
