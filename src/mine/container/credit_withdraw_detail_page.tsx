import type { ReactNode } from "react";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { SafeState } from "@/common/component/safe_state";
import { SectionListView } from "@/common/component/section_list_view";
import { QZToast } from "@/common/component/toast";
import type { PageStatus } from "@/common/util/page_status";
import { formDateTimeForWithDraw } from "@/im/utils/date_format_utils";
import type { CreditDetailItem, CreditWithdrawDetail } from "@/mine/model/credit_detail";
import { onEnterCreditDetailPageEvent } from "@/mine/util/credit_event_util";
import { getCreditWithdrawDetail } from "@/mine/util/credit_http_util";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

const yuan = (fen: number | undefined) => ((fen ?? 0) / 100).toFixed(2);

/** The points that became cash. */
export class CreditWithdrawDetailPage extends SafeState {
  private status: PageStatus = "loading";
  private withdrawDetail: CreditWithdrawDetail | undefined;

  protected override initState(): void {
    super.initState();
    onEnterCreditDetailPageEvent({ withdrawPage: true });
    this.loadWithdrawData();
  }

  private loadWithdrawData(): void {
    this.setState(() => (this.status = "loading"));
    getCreditWithdrawDetail({
      onSuccess: (detail) => {
        this.setState(() => {
          this.withdrawDetail = detail;
          this.status = detail.details?.length ? "success" : "emptyData";
        });
      },
      onFailure: (message) => {
        if (!this.mounted) return;
        QZToast.showToast(message);
        this.setState(() => (this.status = "error"));
      },
    });
  }

  protected build(): ReactNode {
    const reload = () => this.loadWithdrawData();
    if (this.status === "loading") {
      return (
        <Box height="100%" align="center">
          <CustomizedProgressIndicator />
        </Box>
      );
    }
    if (this.status === "error") return <EmptyDataSetWidget.networkError onPressed={reload} />;
    if (this.status === "emptyData") {
      return <EmptyDataSetWidget.emptyDataAllTouchable onPressed={reload} />;
    }
    const { total, details = [] } = this.withdrawDetail ?? {};
    return (
      <SectionListView
        numberOfRowsInSection={() => details.length}
        headerBuilder={() => (
          <Box height={32} padding={{ horizontal: 20 }} color={0xfff6f6f6} align="left">
            <Text size={13} color={0xff888888}>{`累计成功提现：${yuan(total)}元`}</Text>
          </Box>
        )}
        itemBuilder={(_, row) => {
          const item = details[row];
          const [isFirst, isLast] = [row === 0, row === details.length - 1];
          return item && <WithdrawalRow key={row} {...{ item, isFirst, isLast }} />;
        }}
      />
    );
  }
}

function WithdrawalRow(props: { item: CreditDetailItem; isFirst: boolean; isLast: boolean }) {
  const { item, isFirst, isLast } = props;
  return (
    <Column
      cross="stretch"
      gap={4}
      padding={{ horizontal: 20, top: isFirst ? 20 : 10, bottom: isLast ? 20 : 10 }}
    >
      <Row main="between">
        <Text size={15} color={0xff202020}>
          {item.name}
        </Text>
        <Text size={15} color={0xff202020}>{`+¥${yuan(item.amount)}`}</Text>
      </Row>
      <Text size={12} color={0xff888888}>
        {formDateTimeForWithDraw((item.timestamp ?? 0) * 1000)}
      </Text>
    </Column>
  );
}
