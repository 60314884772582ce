import type { ReactNode } from "react";
import { TopicTiles } from "@/chat/component/topic/topic_grid_layout";
import type { TopicScene } from "@/chat/component/topic/topic_scene";
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { SafeState } from "@/common/component/safe_state";
import { grey } from "@/common/constant/colors";
import { NotificationCenter } from "@/common/util/notification_center";
import { Box } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";

/** What the learner has spoken lately. */
export class RecentMissions extends SafeState<{ scene: TopicScene }> {
  protected override initState(): void {
    super.initState();
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "recentMissionsChanged", this.updateUI);
  }

  protected build(): ReactNode {
    const { recentTopics } = AllMissionManager.instance;
    if (recentTopics.length === 0) {
      return (
        <Box height="100%" align="center">
          <Text size={15} color={grey}>
            暂无数据
          </Text>
        </Box>
      );
    }
    return (
      <ScrollView height="100%" padding={16}>
        <TopicTiles topics={recentTopics} scene={this.props.scene} top={29} />
      </ScrollView>
    );
  }
}
