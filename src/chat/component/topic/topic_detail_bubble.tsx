/*
 * Draws a yellow bubble beside a topic tile, naming the challenge for the next star above two
 * buttons. Both buttons call onClose first and then look at currentCall to choose between going on
 * inside a call and opening a page. A challenge in a call that shows its topic list goes to
 * switchCall, which acts differently for the machine, a call with no partner yet, and a call with
 * a partner. The bubble's side, arrow and growth all derive from the tile's rect.
 */
import type { ReactNode } from "react";
import { MessageType } from "@/channels/service/messages";
import type { CallEngine } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { hasPartner } from "@/chat/model/video_chat_state";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { ArrowBubble } from "@/common/component/arrow_bubble";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { openPage } from "@/common/util/push_page_route";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { Box, Column, Row } from "@/toolkit/layout";
import type { Rect } from "@/toolkit/measure";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

interface TopicDetailBubbleProps {
  topic: ChatTopic;
  /** Of the tile, within the page. */
  rect: Rect;
  /**
   * Decides between the machine and automatic matching only when a new call page is opened; a
   * running call goes by its own isMachine.
   */
  fromMachine: boolean;
  /** Closes what lists the topics of a call. */
  closeSheet: () => void;
  onClose: () => void;
}

/** What each star asks of the learner. */
export const challengeTexts = [
  "开字幕完成对话",
  "开提示完成对话",
  "关字幕完成对话",
  "另一角色打开字幕",
  "另一角色打开提示",
  "另一角色关闭字幕",
];

const enterFrom = "spoken_English";
/**
 * Must equal the length of challengeTexts, as buildContent uses the capped star to index that
 * list.
 */
const mostStars = 6;
/**
 * With the arrow's 10 this makes the 143 that build subtracts to put a bubble above its tile, so
 * change them together.
 */
const bodyHeight = 133;
const grow = cubic(0.26, 1.14, 0.3, 1);

/** Says what the next star of a topic asks for, and starts it. */
export class TopicDetailBubble extends State<TopicDetailBubbleProps> {
  private readonly opening = this.own(new AnimationController({ duration: 400 }));

  override componentDidMount(): void {
    super.componentDidMount();
    void this.opening.forward();
  }

  /**
   * Two stars give 3; six stars stay at 6, so a finished topic offers its last challenge again.
   */
  private get challengeStar(): number {
    return Math.min(this.props.topic.star + 1, mostStars);
  }

  private readonly showSentences = (): void => {
    const { topic, onClose } = this.props;
    onClose();
    const call = currentCall.value;
    if (call) call.gotoDialogueDetailPage({ topic });
    else void openPage(pages.DialogueDetailPage({ chatTopic: topic, enterFrom }));
  };

  private readonly challenge = (): void => {
    const { topic, fromMachine, onClose } = this.props;
    onClose();
    const call = currentCall.value;
    // A call that isn't showing its topic list falls through and opens the call page like no call
    // at all.
    if (call?.isShowingChatTopicList) return this.switchCall(call);
    void openVideoChatPage({
      autoMatch: !fromMachine,
      practiceWithMachine: fromMachine,
      tid: topic.id,
      enterFrom,
      star: this.challengeStar,
    });
    GameProgressManager.instance.changeCurrentTopic(topic);
  };

  /** Goes on with the topic in the call that is under way. */
  private switchCall(call: CallEngine): void {
    const { topic, closeSheet } = this.props;
    const { id: tid = "", star } = topic;
    // Tells a call with a partner from one without; the machine is tested separately through
    // isMachine.
    const isUnderWay = hasPartner(call.chatState);
    // Sent before any switch below, so result still compares with the call's old topic: 0 for the
    // same one, 1 for another.
    onQZEvent("change_theme", {
      extMap: {
        enter_from: isUnderWay || call.isMachine ? "end_video_chat" : "start_video_chat",
        type: "close",
        result: tid === call.topic?.id ? 0 : 1,
      },
    });
    void Alog.info("video chat scheduler", `我切换了主题：${topic.name} ${tid}`);
    if (call.isMachine) {
      call.agreeSwitchChatTopic({ topicId: tid });
    } else if (!isUnderWay) {
      // The sheet is closed from here only in this branch, before the search for a partner starts.
      closeSheet();
      void call.startLookingForChatPartner("video_chat", { tid, star: Math.min(star + 1, 5) });
    } else {
      // Passed on as a callback instead of being run here; the star is worked out when it runs,
      // and travels as text.
      const ask = () => {
        const ext = { tid, star: String(this.challengeStar) };
        call.sendMessageToPartnerByService(MessageType.challengeOnTopic, { ext, showToast: true });
      };
      const options = { topicId: tid };
      void GameProgressManager.instance.executeWhenPartnerTopicUnlock(
        call.partner?.uid,
        ask,
        options,
      );
    }
  }

  protected build(): ReactNode {
    const { rect } = this.props;
    const { width, height } = this.context.screen;
    const middle = rect.left + rect.width / 2;
    // On a screen 800 high the limit is 480: a tile at 450 with height 131 has its centre at
    // 515.5, so the bubble goes above it, at 307.
    const isLow = rect.top + rect.height / 2 > 0.6 * height;
    // The growth starts from the tile's column: at width 390, a middle of 65 lies in the left
    // third and gives 14%.
    const x = middle < width / 3 ? "14%" : middle > (2 * width) / 3 ? "86%" : "50%";
    const transformOrigin = `${x} ${isLow ? "100%" : "0%"}`;
    const style = (value: number) => ({
      transform: `scale(${0.5 + 0.5 * grow(value)})`,
      transformOrigin,
    });
    // The width less 64 leaves 32 on both sides. The arrow offset takes off that left 32 and half
    // of the arrow's 20, so a tile middle of 195 gives 153.
    return (
      <Box left={32} top={isLow ? rect.top - 143 : rect.top + rect.height + 5}>
        <Animated by={this.opening} style={style}>
          <ArrowBubble
            arrowDown={isLow}
            arrowWidth={20}
            arrowHeight={10}
            arrowOffset={middle - 42}
            bubbleWidth={width - 64}
            bubbleHeight={bodyHeight}
            bubbleRadius={16}
            color={yellow}
            content={this.buildContent(width - 64)}
          />
        </Animated>
      </Box>
    );
  }

  private buildContent(width: number): ReactNode {
    // Stars count from 1 and the texts from 0, hence the minus one below.
    const { challengeStar } = this;
    return (
      <Column width={width} gap={24}>
        <Text size={14} weight={QZFonts.medium} color={dark}>
          挑战{challengeStar}星：{challengeTexts[challengeStar - 1]}
        </Text>
        <Row width="100%" gap={15} padding={{ horizontal: 24 }}>
          <Box flex={1}>
            <CustomizedButton.mainWhiteStyle
              height={40}
              title="查看句子"
              onTap={this.showSentences}
            />
          </Box>
          <Box flex={1}>
            <CustomizedButton.mainWhiteStyle height={40} title="立即挑战" onTap={this.challenge} />
          </Box>
        </Row>
      </Column>
    );
  }
}
