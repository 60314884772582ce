/*
 * Shows the learner's redeemed courses under a titled bar. LoadedView takes the request, the empty
 * state and a builder, and the page keeps no state of its own. The builder turns the loaded
 * records into one scrolling column, where each record is followed by a hairline.
 */
import { Fragment, type ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { LoadedView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey, pale } from "@/common/constant/colors";
import type { RedeemRecord } from "@/mine/model/redeem_record";
import { loadRedeemRecords } from "@/mine/util/redeem_http_util";
import { Column, Hairline } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";

/** The courses that came by codes. */
export class RedeemRecordPage extends SafeState {
  /**
   * Rows are keyed by position, which is enough while they hold no state. The bottom padding lies
   * inside the scroll view, so it scrolls along with the records.
   */
  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="兑换记录" />
        <LoadedView
          load={loadRedeemRecords}
          empty={EmptyDataSetWidget.noRedeemRecord}
          progressColor={0xffd1d1d1}
          build={(records) => (
            <ScrollView height="100%" padding={{ bottom: this.padding.bottom }}>
              {records.map((record, index) => (
                <Fragment key={index}>
                  <Record {...record} />
                  <Hairline margin={{ horizontal: 15 }} color={pale} />
                </Fragment>
              ))}
            </ScrollView>
          )}
        />
      </Column>
    );
  }
}

/**
 * The time is printed as the record carries it, without any formatting here.
 */
function Record({ name, redeemTime }: RedeemRecord) {
  return (
    <Column cross="start" gap={6} padding={{ horizontal: 15, vertical: 10 }}>
      <Text size={15} color={dark}>{`您已经成功兑换：${name}`}</Text>
      <Text size={15} color={grey}>
        {redeemTime}
      </Text>
    </Column>
  );
}
