import type { ReactNode } from "react";
import { AnimationImage } from "@/common/component/animation_image";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { playAudioByIdStr, stopPlayAudio } from "@/common/util/audio_player";
import { Alog } from "@/packages/zr_alog/alog";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface RippleAudioButtonProps {
  audioId: string | undefined;
  /** Told when a replay starts and ends, not of the first time, which starts by itself. */
  onAudioPlay?: (isPlaying: boolean) => void;
  /** Lets the learner hear it again. */
  enableTap: boolean;
}

const side = 82;
const frames = ["images/ic_voice1.png", "images/ic_voice2.png"];

/** Says how a sentence sounds, as soon as it is on the screen. */
export class RippleAudioButton extends SafeState<RippleAudioButtonProps> {
  private readonly icon = new ViewKey<AnimationImage>();
  private fade!: AnimationController;
  private ripple!: AnimationController;
  private isPlaying = true;

  protected override initState(): void {
    super.initState();
    this.fade = this.own(new AnimationController({ duration: 500 }));
    this.ripple = this.own(new AnimationController({ duration: 1000 }));
    afterFrame(() => this.mounted && this.playAudio({ playByInit: true }));
  }

  playAudio({ playByInit = false } = {}): void {
    const tell = (isPlaying: boolean) => {
      if (!playByInit) this.props.onAudioPlay?.(isPlaying);
    };
    playAudioByIdStr(this.props.audioId, {
      onStart: () => {
        this.show(true);
        tell(true);
      },
      onComplete: () => {
        this.show(false);
        tell(false);
      },
      onError: (_, message) => {
        QZToast.showToast("音频出错");
        void Alog.error("ripple_audio_button", `play audio error, ${message}`);
        stopPlayAudio();
      },
    });
  }

  private show(isPlaying: boolean): void {
    if (!this.mounted) return;
    if (isPlaying) {
      this.icon.state?.startAnimation();
      void this.ripple.repeat();
    } else {
      this.icon.state?.stopAnimation();
      this.ripple.reset();
    }
    this.setState(() => (this.isPlaying = isPlaying));
  }

  private onRippleLoaded(duration: number): void {
    this.ripple.duration = duration;
    this.own(Timer.once(300, () => void this.fade.forward()));
  }

  private get caption(): string {
    if (this.isPlaying) return "标准音播放中";
    return this.props.enableTap ? "重听" : " ";
  }

  protected build(): ReactNode {
    const { enableTap } = this.props;
    return (
      <Column>
        <Stack width={side} height={side}>
          <Animated by={this.fade} className="fill" style={(opacity) => ({ opacity })}>
            <Lottie
              name="assets/lottie/voice_ripple.json"
              controller={this.ripple}
              width={side}
              height={side}
              onLoaded={(duration) => this.onRippleLoaded(duration)}
            />
          </Animated>
          <div className="place-center">
            <Tap
              padding={8}
              label="重听标准音"
              onTap={enableTap ? () => this.playAudio() : undefined}
            >
              <AnimationImage
                viewKey={this.icon}
                imagesPath={frames}
                staticImagePath="images/ic_voice.png"
                interval={250}
                width={30}
                height={30}
              />
            </Tap>
          </div>
        </Stack>
        <Box>
          <Text size={12} color={0xccffffff}>
            {this.caption}
          </Text>
        </Box>
      </Column>
    );
  }
}
