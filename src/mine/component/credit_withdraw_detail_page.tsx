import type { ReactNode } from "react";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { LoadedView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { SectionListView } from "@/common/component/section_list_view";
import { dark, grey } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import { yuan } from "@/common/util/number_text";
import { formDateTimeForWithDraw } from "@/im/util/date_format_utils";
import type { CreditDetailItem, CreditWithdrawDetail } from "@/mine/model/credit_detail";
import { getCreditWithdrawDetail } from "@/mine/util/credit_http_util";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/** The points that became cash. */
export class CreditWithdrawDetailPage extends SafeState {
  protected override initState(): void {
    super.initState();
    onQZEvent("score_detail", { extMap: { type: "withdraw" } });
  }

  private async load(): Promise<CreditWithdrawDetail | null> {
    const detail = await getCreditWithdrawDetail();
    if (typeof detail === "string") throw new Error(detail);
    return detail.details.length > 0 ? detail : null;
  }

  protected build(): ReactNode {
    return (
      <LoadedView
        load={() => this.load()}
        empty={EmptyDataSetWidget.emptyDataAllTouchable}
        build={(detail) => <Withdrawals {...detail} />}
      />
    );
  }
}

function Withdrawals({ total, details }: CreditWithdrawDetail) {
  return (
    <SectionListView
      numberOfRowsInSection={() => details.length}
      headerBuilder={() => (
        <Box height={32} padding={{ horizontal: 20 }} color={0xfff6f6f6} align="left">
          <Text size={13} color={grey}>{`累计成功提现：${yuan(total)}元`}</Text>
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

function WithdrawalRow(props: { item: CreditDetailItem; isFirst: boolean; isLast: boolean }) {
  const { item, isFirst, isLast } = props;
  return (
    <Column
      cross="stretch"
      gap={4}
      padding={{ horizontal: 20, top: isFirst ? 20 : 10, bottom: isLast ? 20 : 10 }}
    >
      <Row main="between">
        <Text size={15} color={dark}>
          {item.name}
        </Text>
        <Text size={15} color={dark}>{`+¥${yuan(item.amount)}`}</Text>
      </Row>
      <Text size={12} color={grey}>
        {formDateTimeForWithDraw(item.time?.getTime() ?? 0)}
      </Text>
    </Column>
  );
}
