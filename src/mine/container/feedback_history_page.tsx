import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import type { PageStatus } from "@/common/util/page_status";
import { FeedbackItemWidget } from "@/mine/component/feedback_item_widget";
import { FeedbackManager } from "@/mine/manager/feedback_manager";
import type { FeedbackItem } from "@/mine/model/feedback_item";
import { pages } from "@/pages";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface FeedbackHistoryPageArgs {
  /** The page for writing lies below this one. */
  feedbackEditing?: boolean;
}

/** The conversation between the learner and the makers. */
export class FeedbackHistoryPage extends SafeState<FeedbackHistoryPageArgs> {
  private items: FeedbackItem[] = [];
  private status: PageStatus = "success";

  protected override initState(): void {
    super.initState();
    this.whenNetworkConnected(() => {
      if (this.items.length === 0) void this.loadData();
    });
    void DIDListenerPlugin.instance.waitingForFetchingDid().then(() => this.loadData());
  }

  private async loadData(): Promise<void> {
    if (!this.mounted) return;
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    const items = await FeedbackManager.fetchFeedbackList();
    this.setState(() => {
      if (typeof items === "string") {
        this.status = "error";
        return;
      }
      this.items = items;
      this.status = items.length > 0 ? "success" : "emptyData";
    });
  }

  private write(): void {
    if (this.props.feedbackEditing) {
      this.context.route?.close();
      return;
    }
    const page = pages.WriteFeedbackPage({});
    void this.context.navigator.replace(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="意见反馈" showBottomLine />
        <StatusView
          status={this.status}
          load={() => void this.loadData()}
          build={() => this.buildList()}
        />
      </Column>
    );
  }

  private buildList(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <ScrollView fromEnd flex={1}>
          {this.items.map((item, index) => (
            <FeedbackItemWidget key={item.id ?? `greeting ${index}`} feedbackItem={item} />
          ))}
        </ScrollView>
        <Box padding={{ horizontal: 16, top: 8, bottom: 8 + this.padding.bottom }}>
          <Tap
            radius={25}
            border={{ width: 0.5, color: 0xffdedede }}
            label="写反馈"
            onTap={() => this.write()}
          >
            <Box height={50} align="left" padding={{ horizontal: 20 }}>
              <Text size={15} color={0xffbbbbbb}>
                期待您的意见反馈
              </Text>
            </Box>
          </Tap>
        </Box>
      </Column>
    );
  }
}
