/*
 * Lays out a call in layers: the two pictures, then the dialogue, then the panels, with the
 * connecting page over them while a partner is being reached. The engine's chatState decides which
 * pieces are mounted, shaded or hidden, mostly by looking it up in two sets of states. Taps go
 * back to the engine as method calls, and the view keys handed to the children come from the
 * engine too, so whoever holds the engine can reach a mounted child's state. The three builders
 * take their offsets from one getter, so a change of screen size moves pictures, subtitles and
 * panels together.
 */
import type { CSSProperties, ReactNode } from "react";
import { AudioRecordWidget } from "@/chat/component/call/audio_record_widget";
import { ChatChallengeText } from "@/chat/component/call/chat_challenge_text";
import { ChatProgressBar } from "@/chat/component/call/chat_progress_bar";
import { ConnectingPage } from "@/chat/component/call/connecting_page";
import { DuetVideoChatView } from "@/chat/component/call/duet_video_chat_view";
import { VideoChatBottomPanel } from "@/chat/component/call/video_chat_bottom_panel";
import { VideoChatTitleBar } from "@/chat/component/call/video_chat_title_bar";
import { VideoChatTopPanel } from "@/chat/component/call/video_chat_top_panel";
import { TopicLevelSelector } from "@/chat/component/topic/topic_level_selector";
import type { CallEngine } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { RippleAudioButton } from "@/common/component/ripple_audio_button";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { isLargeScreen } from "@/common/util/ui_utils";
import { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import { NotchUtils } from "@/course/util/notch_utils";
import { Box, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { State } from "@/toolkit/state";

interface CallScreenProps {
  scheduler: CallEngine;
  /** Whether the two pictures are there yet. */
  hasTiles?: boolean;
  fromAcceptInvite?: boolean;
}

const background = 0xff040816;
/**
 * Used twice: it is the height given to the bottom panel and the space that the pictures must
 * leave free. Keep it one constant, or the panel would cover the pictures or leave a hole below
 * them.
 */
const bottomHeight = 294;
/**
 * Besides framing the pictures, this insets the title bar on three sides, so a change here moves
 * both.
 */
const margin = 16;
const gap = 8;
/** Of the ring, or the button for help, at the lower end. */
const ringHeight = 120;

/**
 * Taken out of VideoChatState so that the sets below and the JSX can name the states briefly.
 */
const { connecting, ready, countingDown, chatting, helping } = VideoChatState;
const { init, noMatch, left, freeChatLeft, success, failed, freeChat } = VideoChatState;
/**
 * States in which the topic selector shows and the pictures are shaded. A new state has to be
 * added here or to the next set by hand; one in neither, like connecting, gets no selector and no
 * tap layer.
 */
const selectorStates = new Set([init, noMatch, left, freeChatLeft, success, failed, freeChat]);
/**
 * States in which a tap on the free area is passed to the title bar. None of them is also in the
 * selector set, so the tap layer and the selector do not show together.
 */
const dialogueStates = new Set([ready, countingDown, chatting, helping]);

/**
 * Hides by style instead of unmounting, so the wrapped component keeps its state, such as a scroll
 * position, until it is shown again.
 */
const hiddenStyle = (isShown: boolean): CSSProperties => (isShown ? {} : { display: "none" });

/** All that the learner sees of a call, one above the other. What is shown follows the call's state. */
export class CallScreen extends State<CallScreenProps> {
  /**
   * Recomputed at each read, so it follows the current screen. The pictures are 9 to 16 unless the
   * height runs short. With a width of 375, videoWidth is (375 - 32 - 8) / 2 = 167.5 and the full
   * height about 298. A small screen 667 high without padding has room for 667 - 294 - 120 = 253,
   * so 253 wins and the pictures are cropped or squeezed to it.
   */
  private get sizes() {
    const { width, height, padding } = this.context.screen;
    const top = isLargeScreen() ? 174 : 120;
    const videoWidth = (width - 2 * margin - gap) / 2;
    const room = height - padding.top - padding.bottom - bottomHeight - top;
    return { top, videoWidth, videoHeight: Math.min((videoWidth / 9) * 16, room) };
  }

  protected build(): ReactNode {
    // The connecting page sits outside the padded box, so it also covers the strips at the top and
    // bottom that the padding keeps free. It is mounted just for the connecting state; leaving
    // that state unmounts it, which cancels its timers and stops its music.
    const { scheduler } = this.props;
    const { chatState, connectingPartner } = scheduler;
    const { padding } = this.context.screen;
    return (
      <Stack height="100%" color={background}>
        <Box left={0} right={0} top={padding.top} bottom={padding.bottom}>
          <Stack height="100%">
            {this.buildPictures()}
            {this.buildDialogue()}
            {this.buildPanels()}
          </Stack>
        </Box>
        {chatState === connecting && (
          <div className="fill">
            <ConnectingPage
              avatar={connectingPartner?.avatar}
              onButtonClick={() => scheduler.stopCalling()}
            />
          </div>
        )}
      </Stack>
    );
  }

  private buildPictures(): ReactNode {
    // An omitted hasTiles counts as true, so a caller has to pass false to keep the pictures away.
    const { scheduler, hasTiles = true, fromAcceptInvite = false } = this.props;
    // The offset and the height go through opposite notch helpers, while the other builders add
    // the plain videoHeight to their offsets. Change the two calls as a pair.
    const { top, videoWidth, videoHeight } = this.sizes;
    const notch = NotchUtils.instance;
    return (
      hasTiles && (
        <Box left={margin} right={margin} top={notch.wrapMarginIfNotch(top, this.context)}>
          <DuetVideoChatView
            scheduler={scheduler}
            videoWidth={videoWidth}
            videoHeight={notch.unWrapMarginIfNotch(videoHeight, this.context)}
            fromAcceptInvite={fromAcceptInvite}
            isShaded={selectorStates.has(scheduler.chatState)}
          />
        </Box>
      )
    );
  }

  private buildDialogue(): ReactNode {
    const { scheduler } = this.props;
    const { chatState, keys, currentDialogue, challengeStar, sentenceCount, failTimes } = scheduler;
    const { top, videoHeight } = this.sizes;
    // Two baselines are in use: the progress bar and the subtitles hang from the plain top, the
    // challenge text and the countdown from the top adjusted for a notch.
    const below = top + videoHeight;
    // With top 120 and pictures 298 high, below is 418 and the subtitles start at 463. Their
    // maxHeight is then the full height less 463 + 120, which keeps long subtitles scrolling above
    // the ring instead of running under it.
    const subtitleTop = below + 45;
    const belowNotch = NotchUtils.instance.wrapMarginIfNotch(top, this.context) + videoHeight;
    // The progress bar needs a running dialogue, so it is absent during ready and the countdown,
    // although the tap layer is already there. The countdown, the subtitles and the recorder are
    // mounted in every state, which keeps their view keys attached. The tap layer precedes the
    // subtitles and the buttons, so these later siblings can lie above it and take their own taps.
    // The button for help accepts taps from the second failure on: failTimes 1 leaves it disabled,
    // 2 enables it.
    const isReading = chatState === chatting || chatState === helping;
    return (
      <>
        {isReading && (
          <Box left={0} right={0} top={below + 32} align="center">
            <ChatProgressBar viewKey={keys.progressBarKey} sentenceCount={sentenceCount} />
          </Box>
        )}
        {chatState === countingDown && (
          <Box left={12} right={12} top={belowNotch + 68}>
            <ChatChallengeText star={challengeStar} />
          </Box>
        )}
        <Box left={0} right={0} top={belowNotch + 148}>
          <DuetCountDownMask
            viewKey={keys.countdownKey}
            countdownSize={64}
            textColor={0x4dffffff}
          />
        </Box>
        {dialogueStates.has(chatState) && (
          <div className="fill" onClick={() => keys.titleBarKey.state?.onTap()} />
        )}
        <ScrollView
          left={0}
          right={0}
          top={subtitleTop}
          maxHeight={`calc(100% - ${subtitleTop + ringHeight}px)`}
        >
          <DuetSubtitleMask
            viewKey={keys.subtitleMaskKey}
            hideUserInfo
            englishTextStyle={{
              color: white,
              size: 18,
              weight: 700,
              family: QZFonts.Avenir_Heavy,
            }}
            chineseTextStyle={{ color: 0xccffffff, size: 16 }}
            chineseTextStyleWithoutEnglish={{ color: white, size: 18 }}
            paddingBetweenChineseAndEnglish={8}
          />
        </ScrollView>
        {chatState === helping && (
          <Box left={0} right={0} bottom={20} align="center">
            <RippleAudioButton
              viewKey={keys.rippleAudioButtonKey}
              audioId={currentDialogue?.vid}
              onAudioPlay={scheduler.onSentenceAudioPlay}
              enableTap={failTimes > 1}
            />
          </Box>
        )}
        <Box left={0} right={0} bottom={20} align="center">
          <AudioRecordWidget viewKey={keys.audioRecordKey} />
        </Box>
      </>
    );
  }

  private buildPanels(): ReactNode {
    const { scheduler } = this.props;
    const { chatState, keys, isMachine, dialogManager } = scheduler;
    const { top, videoHeight } = this.sizes;
    const topBelowNotch = NotchUtils.instance.wrapMarginIfNotch(top, this.context);
    // The selector stays mounted in the other states and is merely hidden. Its cards count from 0
    // and challenges from 1, so the first card starts challenge 1.
    const hasSelector = selectorStates.has(chatState);
    return (
      <>
        <Box left={0} right={0} top={0}>
          <VideoChatTopPanel scheduler={scheduler} height={top} />
        </Box>
        <Box left={margin} right={margin} top={margin}>
          <VideoChatTitleBar viewKey={keys.titleBarKey} scheduler={scheduler} />
        </Box>
        <Box left={0} right={0} bottom={0}>
          <VideoChatBottomPanel scheduler={scheduler} height={bottomHeight} />
        </Box>
        <Box left={0} right={0} top={topBelowNotch + videoHeight - 50}>
          <div style={hiddenStyle(hasSelector)}>
            <TopicLevelSelector
              machine={isMachine}
              inVideoChatPage
              onMoreTap={() => dialogManager.showChatActionDialog()}
              onCardTap={(index, topic) => void scheduler.startChallenge(index + 1, { topic })}
            />
          </div>
        </Box>
      </>
    );
  }
}
