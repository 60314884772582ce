import { Fragment, type ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { SafeState } from "@/common/component/safe_state";
import type { PageStatus } from "@/common/util/page_status";
import type { RedeemRecord } from "@/mine/model/redeem_record";
import { loadRedeemRecords } from "@/mine/util/redeem_http_util";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";

/** The courses that came by codes. */
export class RedeemRecordPage extends SafeState {
  private status: PageStatus = "loading";
  private records: RedeemRecord[] = [];

  protected override initState(): void {
    super.initState();
    void this.load();
  }

  private async load(): Promise<void> {
    this.setState(() => (this.status = "loading"));
    const records = await loadRedeemRecords();
    this.setState(() => {
      this.records = records ?? [];
      this.status = records ? "success" : "error";
    });
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="兑换记录" />
        {this.records.length > 0 ? (
          <ScrollView flex={1} padding={{ bottom: this.padding.bottom }}>
            {this.records.map((record, index) => (
              <Fragment key={index}>
                <Record {...record} />
                <Box height={0.5} margin={{ horizontal: 15 }} color={0xffededed} />
              </Fragment>
            ))}
          </ScrollView>
        ) : (
          <Box flex={1} align="center">
            {this.buildStatus()}
          </Box>
        )}
      </Column>
    );
  }

  private buildStatus(): ReactNode {
    if (this.status === "loading")
      return <CustomizedProgressIndicator progressColor={0xffd1d1d1} />;
    if (this.status === "success") return <EmptyDataSetWidget.noRedeemRecord />;
    return <EmptyDataSetWidget.networkError onPressed={() => void this.load()} />;
  }
}

function Record({ name, redeemTime }: RedeemRecord) {
  return (
    <Column cross="start" gap={6} padding={{ horizontal: 15, vertical: 10 }}>
      <Text size={15} color={0xff202020}>{`您已经成功兑换：${name}`}</Text>
      <Text size={15} color={0xff888888}>
        {redeemTime}
      </Text>
    </Column>
  );
}
