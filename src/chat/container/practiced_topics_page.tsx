import type { ReactNode } from "react";
import { TopicCollectionWidget } from "@/chat/component/topic/topic_collection_widget";
import { studyCounts } from "@/chat/manager/study_counts";
import { onShareLearningRecord } from "@/chat/util/chat_plan_event_util";
import { onEnterPracticedPage } from "@/chat/util/learning_value_event_util";
import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { ShareBizType, ShareManager } from "@/common/manager/share_manager";
import { qqItem, qqZoneItem, wechatItem, wechatTimelineItem } from "@/common/model/share_model";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

interface PracticedTopicsPageProps {
  /** The status whose topics are shown first; -1 stands for all. */
  initStatus: number;
}

const blur = "blur(8px)";
const shareItems = [wechatTimelineItem, wechatItem, qqZoneItem, qqItem];

/** The dialogues that the learner has practised. */
export class PracticedTopicsPage extends PageRouteAware(SafeState<PracticedTopicsPageProps>) {
  /** Counts the learners: each has lists of her own. */
  private learner = 0;

  protected override initState(): void {
    super.initState();
    onEnterPracticedPage();
    void studyCounts.refresh();
    this.observeLearner(() => {
      this.setState(() => this.learner++);
      void studyCounts.refresh();
    });
  }

  /** She may have practised meanwhile. */
  override didPopNext(): void {
    super.didPopNext();
    void studyCounts.refresh();
  }

  /** Empty until the counts are known. */
  private get summary(): string {
    const { value: counts } = studyCounts;
    if (!counts) return "";
    const mastered = counts.get("2") ?? 0;
    const count = mastered > 0 ? `已掌握 ${mastered}` : `已练习 ${counts.get("-1") ?? 0}`;
    return `${count} 个对话，分享炫一下`;
  }

  protected build(): ReactNode {
    const panelHeight = 120 + Math.max(20, this.padding.bottom);
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="练过的对话" />
        <Stack flex={1}>
          <TopicCollectionWidget
            key={this.learner}
            countMap={studyCounts.value}
            initStatus={this.props.initStatus}
            enterFrom="learning_record"
            bottomPadding={panelHeight}
          />
          <div
            className="fill"
            style={{ top: "auto", backdropFilter: blur, WebkitBackdropFilter: blur }}
          >
            <Column height={panelHeight} color={0xd9f7f7f7} gap={12} padding={{ top: 14 }}>
              <Box height={20}>
                <Text size={14} weight={500} color={0xff444444}>
                  {this.summary}
                </Text>
              </Box>
              <Box width="100%">
                <CommonShareListWidget
                  shareItems={shareItems}
                  paddingBetweenImageAndText={8}
                  autoPop={false}
                  needLogin
                  shareModelFetcher={() =>
                    ShareManager.instance.getShareModel({ shareBiz: ShareBizType.learningRecord })
                  }
                  onShareUIComplete={() => onShareLearningRecord()}
                  onShareItemClick={({ platform }) => onShareLearningRecord(platform)}
                />
              </Box>
            </Column>
          </div>
        </Stack>
      </Column>
    );
  }
}
