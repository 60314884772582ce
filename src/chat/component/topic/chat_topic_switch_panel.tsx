/*
 * Writes the topic of a call while the call is being set up, and opens the list of topics in a
 * sheet. The topic is handed in through updateTopic, whereas the state of the call is read from
 * the scheduler at each build, without listening to it. The sheet is opened under an owner that
 * closeTopicList uses to close it from outside.
 */
import type { ReactNode } from "react";
import type { CallEngine } from "@/chat/manager/call_engine";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { showCommonModalBottomSheet, tallSheetRatio } from "@/common/component/common_bottom_sheet";
import { white } from "@/common/constant/colors";
import { onQZEvent } from "@/common/util/applog";
import { ShowOwner } from "@/common/util/show_owner";
import { pages } from "@/pages";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const { lookingFor, joiningRoom, match, ready, countingDown, freeChat } = VideoChatState;
/**
 * In any other state, free chat among them, the panel draws nothing even if it has a topic.
 */
const states = new Set([lookingFor, joiningRoom, match, ready, countingDown]);
/**
 * This grade puts VIP before the label of the topic. For another grade the condition is false,
 * which React leaves out.
 */
const vipGrade = 1;

/** The topic of the call, and a way to another one. */
export class ChatTopicSwitchPanel extends State<{ scheduler: CallEngine }> {
  /** Whether its list of topics is open. */
  isShowingChatTopicList = false;
  private topic: ChatTopic | undefined;
  private readonly sheet = new ShowOwner();

  updateTopic(topic: ChatTopic | undefined): void {
    this.setState(() => (this.topic = topic));
  }

  /** Settled once the list has closed. */
  async showChatTopicList(): Promise<void> {
    // Relies on the order of the states: freeChat and whatever ranks above it are logged as the
    // end of a call.
    const hasEnded = this.props.scheduler.chatState >= freeChat;
    const enter_from = hasEnded ? "end_video_chat" : "start_video_chat";
    onQZEvent("change_theme", { extMap: { enter_from, type: "show" } });
    onQZEvent("all_theme", { extMap: { enter_from: "video_chat" } });
    const { name, view } = pages.AllMissionPage({ inTab: true });
    // Set before the wait and cleared after it, so that it holds for as long as the sheet is open,
    // whether the learner or closeTopicList closes it.
    this.isShowingChatTopicList = true;
    await showCommonModalBottomSheet({
      context: this.context,
      owner: this.sheet,
      name,
      heightRatio: tallSheetRatio,
      fill: true,
      borderRadius: 16,
      builder: () => view,
    });
    this.isShowingChatTopicList = false;
  }

  closeTopicList(): void {
    this.sheet.closeAll();
  }

  protected build(): ReactNode {
    const { topic } = this;
    if (!topic || !states.has(this.props.scheduler.chatState)) return null;
    return (
      <Text size={16} color={white} align="center" maxLines={2}>
        {topic.memberGrade === vipGrade && "VIP"}主题：{topic.name ?? ""}
      </Text>
    );
  }
}
