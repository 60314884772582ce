/*
 * Builds the learner's and the partner's tile from the state of the call and hands both to
 * DuetVideoAnimation, which enlarges the side that is active alone. Each tile takes a live picture
 * or a substitute, then adds blur, shade, level tag and speaking label as the call requires. The
 * pictures are opened once in initState, and the tiles read their surfaces and blur flags from the
 * same object on each build. The chat state decides whose face is hidden, when the hint to speak
 * first appears and when the conduct tip runs.
 */
import type { CSSProperties, ReactNode } from "react";
import { ChatTipDanMu } from "@/chat/component/call/chat_tip_dan_mu";
import { DuetVideoAnimation } from "@/chat/component/call/duet_video_animation";
import { MachineCard } from "@/chat/component/call/machine_card";
import { OpenCameraPrompt } from "@/chat/component/call/open_camera_prompt";
import { SpeakFirstText } from "@/chat/component/call/speak_first_text";
import { SpeakingLabel } from "@/chat/component/call/speaking_label";
import { showEnglishLevelCards } from "@/chat/component/topic/english_level_cards";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import type { CallEngine } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { NotchUtils } from "@/course/util/notch_utils";
import type { Surface } from "@/toolkit/channel";
import { HostSurface } from "@/toolkit/host_surface";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";

interface DuetVideoChatViewProps {
  scheduler: CallEngine;
  /** Of one of the two pictures. */
  videoWidth: number;
  videoHeight: number;
  /** Whether the page was opened to accept an invitation. */
  fromAcceptInvite: boolean;
  /** Whether the topic begins over the lower edge of the pictures. */
  isShaded: boolean;
}

const { match, ready, countingDown, chatting, helping, freeChat, success, failed } = VideoChatState;
/**
 * Serves twice: these states hide the partner's face and, with a human partner, show the conduct
 * tip.
 */
const preparingStates = new Set([match, ready, countingDown]);
/** In these a person's face is hidden. */
const hiddenFaceStates = new Set([...preparingStates, success, failed]);

/**
 * The prefixed property repeats the filter for WebKit browsers that know it by that name alone.
 */
const blur: CSSProperties = {
  backdropFilter: "blur(15px)",
  WebkitBackdropFilter: "blur(15px)",
  borderRadius: 12,
  background: "rgb(0 0 0 / 30%)",
};
/**
 * Lets taps through, since the shade fills the whole tile and would otherwise cover the camera
 * prompt and the level tag.
 */
const shade: CSSProperties = {
  background: "linear-gradient(to top, #040816, #04081600)",
  pointerEvents: "none",
};
const stripes = "repeating-linear-gradient(45deg, #2d3645 0 1px, #34404e 1px 8px)";

/** The learner and her partner, side by side. Who speaks is the bigger one. */
export class DuetVideoChatView extends State<DuetVideoChatViewProps> {
  /**
   * The shape is passed as height over width: a picture 160 wide and 200 high gives 1.25.
   */
  protected override initState(): void {
    const { scheduler, videoWidth, videoHeight, fromAcceptInvite: isInvited } = this.props;
    this.own(scheduler.pictures.open(videoHeight / videoWidth, { isInvited }));
  }

  /**
   * Pictures and striped placeholders share this value, so the corners do not change when a video
   * replaces its placeholder.
   */
  private get radius(): number {
    return NotchUtils.instance.hasNotch ? 0 : 12;
  }

  /**
   * A surface wins over everything else. Without one, stripes mean that the camera is permitted
   * but has no picture yet, and the prompt to open it appears when permission is lacking.
   */
  private buildLocalTile(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight: height } = this.props;
    const { chatState, iSpeakFirst, pictures } = scheduler;
    const { local, camera, isLocalBlurred, areBothBlurred } = pictures;
    // Helping counts as well, so going between the two states keeps SpeakFirstText mounted and its
    // animation does not play again.
    const isReading = chatState === chatting || chatState === helping;
    return (
      <Stack width={width} height={height}>
        {local.value ? (
          this.buildVideo(local.value)
        ) : camera.isPermitted.value ? (
          <Box width={width} height={height} radius={this.radius} background={stripes} />
        ) : (
          <OpenCameraPrompt width={width} height={height} onTap={camera.askAgain} />
        )}
        {(areBothBlurred.value || isLocalBlurred.value) && <div className="fill" style={blur} />}
        {this.props.isShaded && <div className="fill" style={shade} />}
        {isReading && iSpeakFirst && <SpeakFirstText />}
        {this.buildLevelTag(englishLevelState.userEnglishLevel, "left")}
        <SpeakingLabel call={scheduler} isRemote={false} volume={pictures.myVolume} />
      </Stack>
    );
  }

  private buildRemoteTile(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight: height } = this.props;
    const { chatState, isMachine, partnerEngLevel, pictures } = scheduler;
    const { remote, areBothBlurred } = pictures;
    // The chat state never blurs a machine, which has no face to hide; areBothBlurred still covers
    // its tile.
    const isFaceHidden = !isMachine && hiddenFaceStates.has(chatState);
    return (
      <Stack width={width} height={height}>
        {remote.value ? this.buildVideo(remote.value) : this.buildRemotePlaceholder()}
        {(isFaceHidden || areBothBlurred.value) && <div className="fill" style={blur} />}
        {this.props.isShaded && <div className="fill" style={shade} />}
        {this.buildLevelTag(Number(partnerEngLevel), "right")}
        <SpeakingLabel call={scheduler} isRemote volume={pictures.remoteVolume} />
      </Stack>
    );
  }

  private buildVideo(surface: Surface): ReactNode {
    return <HostSurface surface={surface} width="100%" height="100%" radius={this.radius} clip />;
  }

  /**
   * The machine's mouth moves while the partner alone is active. Its label flag uses the same
   * threshold at which SpeakingLabel begins to draw, so the name makes room exactly when that
   * label can appear.
   */
  private buildRemotePlaceholder(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight } = this.props;
    const { chatState, isMachine, meActive, partnerActive } = scheduler;
    const height = NotchUtils.instance.wrapMarginIfNotch(videoHeight, this.context);
    const size = { width, height, radius: this.radius };
    return isMachine ? (
      <MachineCard
        {...size}
        isSpeaking={partnerActive && !meActive}
        hasLabel={chatState >= chatting}
      />
    ) : (
      <Box {...size} background={stripes} />
    );
  }

  /**
   * A level of 0 or NaN, which Number yields for unreadable text, gives no tag. Cards count from 0
   * and levels from 1: level 3 shows tag3.png and opens card 2.
   */
  private buildLevelTag(level: number, side: "left" | "right"): ReactNode {
    if (!level) return null;
    const enterFrom = this.props.scheduler.chatState === freeChat ? "free_talk" : "video_chat";
    const showCards = () =>
      void showEnglishLevelCards({ initIndex: level - 1, showButton: false, enterFrom });
    return (
      <Box top={4} {...{ [side]: 8 }}>
        <Tap label={`英语等级 ${level}`} onTap={showCards}>
          <Image name={`images/level/tag${level}.png`} height={38} />
        </Tap>
      </Box>
    );
  }

  /**
   * Neither tile is bigger when both sides or neither are active. The rate turns 50 pixels into a
   * share of the height: at 200 it is 0.25, so the active tile is raised by 50 and scaled to 250,
   * which leaves its lower edge in place, while the other shrinks to 150.
   */
  protected build(): ReactNode {
    const { scheduler, videoHeight } = this.props;
    const { chatState, isMachine, meActive, partnerActive } = scheduler;
    return (
      <Stack>
        <DuetVideoAnimation
          leftView={this.buildLocalTile()}
          rightView={this.buildRemoteTile()}
          bigger={meActive === partnerActive ? undefined : meActive ? "left" : "right"}
          rate={50 / videoHeight}
        />
        {preparingStates.has(chatState) && !isMachine && (
          <Box top={2} left={0}>
            <ChatTipDanMu text="文明聊天，发现不文明行为点右上角举报" />
          </Box>
        )}
      </Stack>
    );
  }
}
