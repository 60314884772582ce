/*
 * Shows what is going on in the upper part of the call: a countdown with a possible skip during
 * help, and a title with or without a countdown during and after free chat. The topic panel is
 * mounted in every state, under a key held by the engine, which can reach it there. Times,
 * failures and friendship are all read from the engine; nothing is stored here.
 */
import type { ReactNode } from "react";
import { ChatTopicSwitchPanel } from "@/chat/component/topic/chat_topic_switch_panel";
import type { CallEngine } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { CountdownText } from "@/common/component/countdown_text";
import { CountingDownWidget } from "@/common/component/counting_down_widget";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const { helping, freeChat, success } = VideoChatState;
/**
 * Shared by captions and countdowns so that they match in size and weight; each adds its own
 * colour.
 */
const titleStyle = { size: 18, weight: QZFonts.medium };

interface PanelProps {
  scheduler: CallEngine;
}

/** What is going on, above the two pictures. */
export function VideoChatTopPanel({ scheduler, height }: PanelProps & { height: number }) {
  // The three boxes are laid over each other near the bottom edge. helping excludes the other two
  // states, so the help and free chat panels are never up together.
  const { chatState } = scheduler;
  return (
    <Stack height={height}>
      {chatState === helping && (
        <Box left={16} right={8} bottom={8}>
          <HelpingPanel scheduler={scheduler} />
        </Box>
      )}
      <Box left={16} right={16} bottom={16}>
        <ChatTopicSwitchPanel viewKey={scheduler.keys.switchTopicPanelKey} scheduler={scheduler} />
      </Box>
      {(chatState === freeChat || chatState === success) && (
        <Box left={16} right={16} bottom={16}>
          <FreeChatPanel scheduler={scheduler} />
        </Box>
      )}
    </Stack>
  );
}

/** The call ends the help itself, so that it goes on under another page. */
function HelpingPanel({ scheduler }: PanelProps) {
  // The skip button needs failTimes above 1: after one failure it is still absent, after the
  // second it appears. It lies over the row, so the caption and the time stay centred when it
  // comes in.
  return (
    <Stack>
      <Row height={44} main="center" gap={4}>
        <Text {...titleStyle} color={white}>
          求助时间
        </Text>
        <CountingDownWidget
          startValue={scheduler.helpTime}
          textStyle={{ ...titleStyle, color: 0xb3ffffff }}
        />
      </Row>
      {scheduler.failTimes > 1 && (
        <Box right={8} top={11}>
          <Tap
            width={46}
            height={22}
            radius={11}
            border={{ width: 0.5, color: 0xff888888 }}
            onTap={() => scheduler.finishHelp()}
          >
            <Text size={11} weight={QZFonts.medium} color={white} align="center">
              跳过
            </Text>
          </Tap>
        </Box>
      )}
    </Stack>
  );
}

/** Follows who is a friend. */
class FreeChatPanel extends State<PanelProps> {
  protected build(): ReactNode {
    const { chatState, isMachine, isFriend, freeChatTime } = this.props.scheduler;
    // False for a machine partner and in the success state. A person in freeChat gets a title
    // chosen by friendship and a countdown; a person in success gets 自由聊天结束 without one; a machine
    // gets 机器对练 in both states.
    const isCounting = chatState === freeChat && !isMachine;
    const title = isFriend ? "好友自由聊天" : "自由聊天倒计时";
    return (
      <Row main="center" gap={5}>
        <Text {...titleStyle} color={white}>
          {isMachine ? "机器对练" : isCounting ? title : "自由聊天结束"}
        </Text>
        {isCounting && (
          <CountdownText
            second={freeChatTime}
            textStyle={{ ...titleStyle, color: white }}
            startPlayCountdownMusicSecond={4}
          />
        )}
      </Row>
    );
  }
}
