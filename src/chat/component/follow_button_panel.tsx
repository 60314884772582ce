/*
 * Draws the state of a `FollowButtonPanelScheduler` and sends taps, recording progress and the end
 * of the score animation back to it. The panel keeps no state of its own: `currentMode` decides
 * whether the middle slot holds the microphone, the recording ring, the score or nothing. The two
 * side buttons are there only in mode `roundButton`, so neither sound can be started from here
 * during a recording.
 */
import type { ReactNode } from "react";
import { ScoreLottie } from "@/chat/component/score_lottie";
import type { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { AnimationImage } from "@/common/component/animation_image";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { blue, dark, grey, yellow } from "@/common/constant/colors";
import { stopPlayAudio } from "@/common/util/audio_player";
import { DuetRecordEffect } from "@/course/component/duet_challenge/duet_record_effect";
import { ScoreAnimationWidget } from "@/course/component/duet_challenge/score_animation_widget";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const ring = { width: 1, color: 0xffe6e6e6 };
const passedColor = 0xff2a4dff;
const missedColor = 0xffe82424;
const soundFrames = ["images/chat/ic_sound2.png", "images/chat/ic_sound3.png"];

/** Three buttons: to hear the standard, to read after it, and to hear oneself. */
export class FollowButtonPanel extends SafeState<{ scheduler: FollowButtonPanelScheduler }> {
  protected override initState(): void {
    super.initState();
    // Lets the scheduler redraw this panel when its mode or seconds change, since none of that
    // arrives as new props.
    this.props.scheduler.attach(this.updateUI);
  }

  /** Under another page nobody reads aloud. */
  protected override frontChanged(isFront: boolean): void {
    if (!isFront) this.props.scheduler.stop();
  }

  protected override dispose(): void {
    // The panel ends a scheduler that its parent made, so removing the panel ends it too.
    // `super.dispose` runs last, after the sound is stopped.
    this.props.scheduler.dispose();
    stopPlayAudio();
    super.dispose();
  }

  protected build(): ReactNode {
    // The side boxes keep their width of 52 when empty, so the middle slot does not move as the
    // buttons come and go.
    const hasButtons = this.props.scheduler.currentMode === "roundButton";
    return (
      <Row main="center" cross="start" gap={48}>
        <Box width={52}>{hasButtons && this.buildStandard()}</Box>
        {this.buildRecord()}
        <Box width={52}>{hasButtons && this.buildMine()}</Box>
      </Row>
    );
  }

  /**
   * `fromClick` tells this call from those made by code, such as the one in
   * `DialogueSentenceItem`. The key gives the scheduler access to the animated icon.
   */
  private buildStandard(): ReactNode {
    const { scheduler } = this.props;
    return (
      <RoundButton label="标准" onTap={() => scheduler.playStandardSound({ fromClick: true })}>
        <div className="place-center">
          <AnimationImage
            viewKey={scheduler.standardKey}
            staticImagePath="images/chat/ic_sound1.png"
            imagesPath={soundFrames}
            interval={250}
            width={28}
            height={28}
          />
        </div>
      </RoundButton>
    );
  }

  private buildMine(): ReactNode {
    const { scheduler } = this.props;
    // A score stands for having a recording. The test is against undefined, so a score of 0 can be
    // played too.
    const hasScore = scheduler.sentence?.score !== undefined;
    const play = () => {
      if (hasScore) void scheduler.playMySound();
      else QZToast.showToast("暂无读音");
    };
    return (
      <RoundButton label="我的" onTap={play}>
        {this.buildScore(scheduler.sentence?.score)}
      </RoundButton>
    );
  }

  /**
   * The order matters: without a score there is the grey cat, during playback the volume animation
   * takes the number's place, and otherwise the number is shown. `scoreLottieKey` has a view only
   * in the last case.
   */
  private buildScore(score: number | undefined): ReactNode {
    const { scheduler } = this.props;
    if (score === undefined) {
      return <Image name="images/chat/ic_grey_cat.png" width={50} height={50} />;
    }
    if (scheduler.isPlayingMyAudio) {
      return (
        <div className="place-center">
          <Lottie name="assets/lottie/volume_indicator.json" repeat width={28} height={28} />
        </div>
      );
    }
    return (
      <>
        <div className="place-center">
          <Text size={24} color={blue} family="DINAlternate">
            {score}
          </Text>
        </div>
        <Box left={0} right={0} bottom={26}>
          <ScoreLottie viewKey={scheduler.scoreLottieKey} />
        </Box>
      </>
    );
  }

  private buildRecord(): ReactNode {
    const { scheduler } = this.props;
    const { currentMode, curSecond } = scheduler;
    // One entry for every mode, so the lookup below cannot miss. With `curSecond` at 3 the
    // recording label reads "3s".
    const labels = {
      none: "",
      roundButton: "跟读",
      recordEffect: `${curSecond}s`,
      scoreEffect: "",
    };
    return (
      <Column width={62} gap={4}>
        <Box width={62} height={62}>
          {this.buildSlot()}
        </Box>
        <Text size={16} color={dark}>
          {labels[currentMode]}
        </Text>
      </Column>
    );
  }

  /**
   * The first three modes are handled one by one, and what remains is `scoreEffect`. The caller's
   * box of 62 by 62 keeps the layout still whichever is drawn.
   */
  private buildSlot(): ReactNode {
    const { scheduler } = this.props;
    const { currentMode, sentence } = scheduler;
    if (currentMode === "roundButton") {
      return (
        <Tap
          width={62}
          height={62}
          radius={31}
          color={yellow}
          label="跟读"
          onTap={() => scheduler.startRecord()}
        >
          <Box height="100%" align="center">
            <Image name="images/chat/ic_mic.png" width={32} height={32} />
          </Box>
        </Tap>
      );
    }
    // A sentence without a duration gives the ring 0. The remaining time goes to the scheduler,
    // which also supplies the seconds of the label.
    if (currentMode === "recordEffect") {
      return (
        <DuetRecordEffect
          duration={sentence?.duration ?? 0}
          radius={31}
          color={blue}
          progressBgColor={0xffededed}
          progressStrokeWidth={2.5}
          volumeStrokeWidth={3}
          volumePadding={8}
          progressCallback={(remaining) => scheduler.recordProgress(remaining)}
        />
      );
    }
    if (currentMode === "none") return null;
    // The ring's 1 px border and the inner radius of 30 make up the outer 31. Only an explicit
    // `false` in `isPassed` gives red; undefined gets the blue of a pass. The scheduler learns
    // here that the animation is over.
    return (
      <Box radius={31} border={ring}>
        <ScoreAnimationWidget
          score={sentence?.score ?? 0}
          scoreColor={sentence?.isPassed === false ? missedColor : passedColor}
          radius={30}
          scoreFont={22}
          textFont={16}
          onAnimationDone={() => scheduler.onScoreAnimEnd()}
        />
      </Box>
    );
  }
}

interface RoundButtonProps {
  label: string;
  onTap: () => void;
  children: ReactNode;
}

/**
 * The top padding centres the button beside the middle slot: 5 + 52 + 5 = 62. The gap lines up the
 * labels as well, as 5 + 52 + 9 = 66 equals the slot's 62 + 4. Changing one of these numbers means
 * changing the others.
 */
function RoundButton({ label, onTap, children }: RoundButtonProps) {
  return (
    <Column gap={9} padding={{ top: 5 }}>
      <Tap width={52} height={52} radius={26} border={ring} label={label} onTap={onTap}>
        <Stack height="100%">{children}</Stack>
      </Tap>
      <Text size={14} color={grey}>
        {label}
      </Text>
    </Column>
  );
}
