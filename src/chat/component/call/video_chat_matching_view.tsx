/*
 * Shows the waiting time of a search: sliding hints, a list of match conditions, a radar and a way
 * to cancel. The first hints are made once; later ones reach the mounted SlideText through a view
 * key, either when the learner picks a condition or when a failed match is announced. The search
 * itself stays with the engine, which is told of each choice and of the cancelling.
 */
import type { ReactNode } from "react";
import { ChatConditionList } from "@/chat/component/call/chat_condition_list";
import { RadarWidget } from "@/chat/component/call/radar_widget";
import type { CallEngine } from "@/chat/manager/call_engine";
import type { MatchCondition } from "@/chat/model/call_records";
import { SafeState } from "@/common/component/safe_state";
import { SlideText } from "@/common/component/slide_text";
import { white } from "@/common/constant/colors";
import { NotificationCenter } from "@/common/util/notification_center";
import { Box, Column } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface VideoChatMatchingViewProps {
  scheduler: CallEngine;
  height: number;
}

const lineOf = (text: string) => (
  <Text size={16} color={0xccffffff} align="center">
    {text}
  </Text>
);

/**
 * The name counts only for the four fields tested here. With the name 北京, same_city gives
 * 正在为你寻找北京聊英文小伙伴, while master and member leave out the closing 小伙伴. A missing name becomes empty
 * text, so "undefined" cannot get into the sentence.
 */
function lookingForText({ field, name = "" }: MatchCondition): string {
  if (field === "same_city" || field === "near_by") return `正在为你寻找${name}聊英文小伙伴`;
  if (field === "master" || field === "member") return `正在为你寻找${name}聊英文`;
  return "正在为你寻找聊英文小伙伴";
}

/** Keeps the learner company until somebody has been found. */
export class VideoChatMatchingView extends SafeState<VideoChatMatchingViewProps> {
  private readonly hints = new ViewKey<SlideText>();
  private firstHints: ReactNode[] = [];

  protected override initState(): void {
    super.initState();
    // Built here and not in build, so every rebuild hands SlideText the same array. The minutes
    // are therefore those the engine held at this moment.
    this.firstHints = [
      "正在为你寻找聊英文小伙伴",
      `完成对话可赢得 ${this.props.scheduler.freeChatMinute} 分钟自由聊天`,
      "文明聊天  礼貌友爱",
    ].map(lineOf);
    // A notice that arrives while the key has no state is dropped by the optional chaining.
    NotificationCenter.instance.addObserverWithName(this, "matchFailedNotification", () =>
      this.hints.state?.insertSlideWidget(lineOf("正在为你扩大搜索范围")),
    );
  }

  /**
   * An arrow field, so that it keeps its `this` when handed over as a callback. The engine learns
   * of the choice first; then the hint at index 0 is replaced, so the text names the new
   * condition.
   */
  private readonly selectCondition = (condition: MatchCondition): void => {
    this.props.scheduler.selectMatchCondition(condition);
    this.hints.state?.replaceSlideWidget(lineOf(lookingForText(condition)), 0);
  };

  protected build(): ReactNode {
    const { scheduler, height } = this.props;
    return (
      <Column height={height} main="center" padding={{ horizontal: 16, vertical: 20 }}>
        <Box width="100%">
          <SlideText viewKey={this.hints} data={this.firstHints} />
        </Box>
        <Box height={25} />
        <ChatConditionList
          isShown={false}
          matchConditions={scheduler.rtcConfig?.matchRule ?? []}
          initialSelectedCondition={scheduler.matchCondition}
          onConditionSelect={this.selectCondition}
        />
        <Box height={18} />
        <RadarWidget />
        <Tap padding={{ horizontal: 10, vertical: 6 }} onTap={() => scheduler.cancelMatching()}>
          <Text size={14} color={white}>
            取消
          </Text>
        </Tap>
      </Column>
    );
  }
}
