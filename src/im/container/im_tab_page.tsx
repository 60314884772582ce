import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { CommonModalSheetHeader } from "@/common/component/qz_bottom_sheet";
import { white } from "@/common/constant/colors";
import { IMListPage } from "@/im/component/im_list_page";
import { closeMessagesSheet } from "@/im/component/service_page_frame";
import { Box, Column } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface IMTabPageProps {
  /** Whether it is the main page's tab; else it stands in a sheet. */
  inTab?: boolean;
  /** Shows only friends, to invite them to a call. */
  forInvite?: boolean;
}

/** The messages. In a sheet they are opened by `showFriendPicker`. */
export class IMTabPage extends State<IMTabPageProps> {
  private readonly list = new ViewKey<IMListPage>();

  protected build(): ReactNode {
    const { inTab = true, forInvite = false } = this.props;
    return (
      <Column height="100%" cross="stretch" color={white}>
        {inTab ? this.buildAppBar() : this.buildSheetHeader(forInvite)}
        <IMListPage viewKey={this.list} inTab={inTab} forInvite={forInvite} />
      </Column>
    );
  }

  private buildAppBar(): ReactNode {
    const title = (
      <Tap feedback={false} onTap={() => this.list.state?.scrollToTop()}>
        <Text size={17} weight={600} color={0xff222222}>
          消息
        </Text>
      </Tap>
    );
    const feedback = (
      <Box padding={{ right: 15 }}>
        <WriteFeedbackActionButton />
      </Box>
    );
    return <CustomizedAppBar leading={<div />} titleView={title} actions={feedback} />;
  }

  private buildSheetHeader(forInvite: boolean): ReactNode {
    const close = () =>
      forInvite ? this.context.route?.close() : closeMessagesSheet(this.context);
    return <CommonModalSheetHeader title={forInvite ? "和好友聊" : "消息"} onClose={close} />;
  }
}
