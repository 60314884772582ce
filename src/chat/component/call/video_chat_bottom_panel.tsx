/*
 * Chooses what the lower part of the call page shows from the engine's chatState: the matching
 * view during the search, a waiting line while the partner gets ready, and two ways onward when no
 * connection came about. In other states it renders nothing. It holds no state itself: what it
 * shows is read from the engine at each build, and the buttons pass their work to the calling
 * helper or back to the engine.
 */
import type { ReactNode } from "react";
import { VideoChatMatchingView } from "@/chat/component/call/video_chat_matching_view";
import type { CallEngine } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startVideoChatByCalling } from "@/chat/util/chat_tools";
import { SafeState } from "@/common/component/safe_state";
import { dark, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface VideoChatBottomPanelProps {
  scheduler: CallEngine;
  height: number;
}

/** The search for a partner, and what to do when she cannot be reached. */
export class VideoChatBottomPanel extends SafeState<VideoChatBottomPanelProps> {
  protected build(): ReactNode {
    const { scheduler, height } = this.props;
    switch (scheduler.chatState) {
      case VideoChatState.lookingFor:
        return <VideoChatMatchingView scheduler={scheduler} height={height} />;
      // Both states share one view, so the step from joiningRoom to ready changes nothing here.
      case VideoChatState.joiningRoom:
      case VideoChatState.ready:
        return (
          <Box height={height} align="center">
            <Title text="对方准备中，即将开始" />
          </Box>
        );
      case VideoChatState.notConnected:
        return this.buildNotConnected();
      default:
        return null;
    }
  }

  private buildNotConnected(): ReactNode {
    const { scheduler, height } = this.props;
    // The rename gives the partner the key that startVideoChatByCalling expects. The tap handler
    // uses the partner read at this build, not one looked up at the tap.
    const { partnerIsChatting, connectingPartner: targetUser } = scheduler;
    return (
      <Column height={height} cross="stretch" padding={{ top: 4, bottom: 50 }}>
        <Box flex={1} align="center">
          <Title text={partnerIsChatting ? "对方已经在聊天中了" : "暂时无法接通，请稍后再试"} />
        </Box>
        <Row padding={{ horizontal: 44 }} gap={13}>
          <Button text="连线试试" onTap={() => void startVideoChatByCalling({ targetUser })} />
          <Button
            text="先找其他人聊"
            isYellow
            onTap={() => void scheduler.startLookingForChatPartner("video_chat")}
          />
        </Row>
      </Column>
    );
  }
}

function Title({ text }: { text: string }) {
  return (
    <Text size={20} weight={QZFonts.medium} color={white} align="center">
      {text}
    </Text>
  );
}

interface ButtonProps {
  text: string;
  isYellow?: boolean;
  onTap: () => void;
}

function Button({ text, isYellow = false, onTap }: ButtonProps) {
  // With a flex of 1 each, two buttons in a row get equal widths whatever the length of their
  // texts.
  return (
    <Tap flex={1} height={52} radius={26} color={isYellow ? yellow : white} onTap={onTap}>
      <Box height="100%" align="center">
        <Text size={16} weight={isYellow ? 700 : QZFonts.medium} color={dark}>
          {text}
        </Text>
      </Box>
    </Tap>
  );
}
