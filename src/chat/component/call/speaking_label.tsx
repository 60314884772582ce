/*
 * Places a small label in a lower corner of a video tile: a microphone with the live volume while
 * that side is active, a mute sign otherwise. SpeakingLabel chooses the corner and the kind from
 * the call, and TalkingLabel picks one of three shapes for an active side. VolumeIndicator alone
 * subscribes to the volume.
 */
import type { CallFacts } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { white, yellow } from "@/common/constant/colors";
import { css } from "@/toolkit/color";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import type { Live } from "@/toolkit/live";
import { Span, Text } from "@/toolkit/text";
import { useLive } from "@/toolkit/view_context";

const background = 0x99000000;
const margin = 8;
/** After the dialogue the topic lies over the lower edge of the pictures. */
const topicHeight = 50;

interface SpeakingLabelProps {
  call: CallFacts;
  isRemote: boolean;
  /** From 0 to 255. */
  volume: Live<number>;
}

/** Says in a corner of a tile whether its side speaks, and how loud. */
export function SpeakingLabel({ call, isRemote, volume }: SpeakingLabelProps) {
  const { chatState, meActive, partnerActive } = call;
  // Here and below, states are compared by order, so the numeric sequence of VideoChatState
  // matters.
  if (chatState < VideoChatState.chatting) return null;
  // True when exactly one side is active. The labels of both tiles then sit on the right if it is
  // the learner and on the left if it is the partner; otherwise they take the outer corners. The
  // mute sign is drawn 1.2 times as large in that case, which offsets part of the shrinking of the
  // silent tile.
  const isTurn = meActive !== partnerActive;
  const isOnRight = isTurn ? meActive : isRemote;
  const isTalking = isRemote ? partnerActive : meActive;
  const bottom = chatState < VideoChatState.freeChat ? margin : topicHeight;
  return (
    <Box bottom={bottom} {...(isOnRight ? { right: margin } : { left: margin })}>
      {isTalking ? (
        <TalkingLabel call={call} isRemote={isRemote} volume={volume} />
      ) : (
        <MuteLabel scale={isTurn ? 1.2 : 1} />
      )}
    </Box>
  );
}

function TalkingLabel({ call, isRemote, volume }: SpeakingLabelProps) {
  // Comes first, so in free chat the score shows whether one side speaks or both do.
  if (call.chatState === VideoChatState.freeChat) {
    const score = (
      <Text size={18} weight={700} color={white}>
        {isRemote ? call.partnerFinalScore : call.myFinalScore}
        <Span size={12} weight={400}>
          {" 分"}
        </Span>
      </Text>
    );
    // Score and microphone swap places between the tiles, with the padding on the side of the
    // score.
    return (
      <Row
        minWidth={80}
        height={31}
        radius={15.5}
        color={background}
        padding={isRemote ? { left: 12 } : { right: 12 }}
      >
        {isRemote && score}
        <VolumeIndicator volume={volume} size={31} />
        {!isRemote && score}
      </Row>
    );
  }
  // This label appears for an active side, so equal flags mean that both are active. No words
  // about whose turn it is would fit, and the microphone stands alone.
  if (call.meActive === call.partnerActive) {
    return (
      <Box radius={17} color={background}>
        <VolumeIndicator volume={volume} size={34} />
      </Box>
    );
  }
  return (
    <Row minWidth={70} height={26} radius={13} color={background} padding={{ right: 8 }}>
      <VolumeIndicator volume={volume} size={26} />
      <Text size={12} color={white}>
        {isRemote ? "对方说" : "该我说"}
      </Text>
    </Row>
  );
}

/**
 * Everything is multiplied by the scale, so the proportions hold: 1.2 gives a height of 26.4 and
 * text of 14.4.
 */
function MuteLabel({ scale }: { scale: number }) {
  return (
    <Row
      minWidth={60 * scale}
      height={22 * scale}
      radius={11 * scale}
      color={background}
      padding={{ horizontal: 4 * scale }}
      main="center"
      gap={4 * scale}
    >
      <Image name="images/chat/ic_mute.png" width={14 * scale} height={14 * scale} />
      <Text size={12 * scale} color={white}>
        静音
      </Text>
    </Row>
  );
}

/** A microphone that fills from below. */
function VolumeIndicator({ volume, size }: { volume: Live<number>; size: number }) {
  const edge = 4;
  // Distance from the top at which the yellow begins, with 4 pixels left out at either end. At
  // size 34, silence gives 30 and so no yellow, a volume of 51 gives 24.8, and 255 gives 4.
  const level = edge + (size - 2 * edge) * (1 - useLive(volume) / 255);
  const [full, empty] = [css(yellow), css(white)];
  // The last stop's 0 lies before the stop ahead of it, and CSS moves it up to that one, which
  // makes a hard edge at size - edge.
  const fill = `linear-gradient(${empty} ${level}px, ${full} ${level}px ${size - edge}px, ${empty} 0)`;
  return (
    <Image
      name="images/chat/ic_talk.png"
      tint={white}
      background={fill}
      width={size}
      height={size}
    />
  );
}
