/*
 * A waiting page with the partner's picture, ripples and looping music. Two timers begin when it
 * mounts: a short one starts the music, a long one gives up on the partner's behalf. Visibility
 * stops and restarts the music without touching the long timer. Cancelling, closing and running
 * out of patience all leave through the same callback, and the parent is expected to take the page
 * away.
 */
import type { CSSProperties, ReactNode } from "react";
import { RippleWidget } from "@/chat/component/call/ripple_widget";
import { CircleFlatButton } from "@/common/component/customized_button";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { QZToast } from "@/common/component/toast";
import { dark, white, yellow } from "@/common/constant/colors";
import { asset, Images } from "@/common/constant/images";
import { defaultAvatarUrl } from "@/common/model/user";
import { playSpecificSoundEffectLoop } from "@/common/util/audio_player";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Box, Column, Stack } from "@/toolkit/layout";
import type { SoundPlayer } from "@/toolkit/sound";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface ConnectingPageProps {
  avatar: string | undefined;
  /** The way out, also when nobody answers. */
  onButtonClick: () => void;
}

/**
 * In milliseconds: three minutes until the page gives up, and 0.3 seconds before the music.
 */
const patience = 180_000;
const musicPause = 300;

/** Blurred while it is small and then enlarged: that costs little while the ripples move over it. */
const blurred: CSSProperties = {
  position: "absolute",
  inset: "44%",
  filter: "blur(1.5px)",
  transform: "scale(10)",
  willChange: "transform",
};

/** Rings somebody up, until she answers or the learner gives up. */
export class ConnectingPage extends ObserveVisibilityState<ConnectingPageProps> {
  private music: SoundPlayer | null = null;
  /**
   * Kept together so that disposal can cancel both, whichever has already fired.
   */
  private readonly timers: Timer[] = [];

  protected override initState(): void {
    // The call goes on while the app is in the background, so they do not rest.
    this.timers.push(Timer.once(patience, () => this.giveUp()));
    this.timers.push(Timer.once(musicPause, () => this.playMusic()));
    super.initState();
  }

  private giveUp(): void {
    // The same way out as the button, followed by a toast, so the learner can tell a timeout from
    // a cancellation.
    this.props.onButtonClick();
    QZToast.showToast("对方暂时不在");
  }

  private playMusic(): void {
    // Both the timer and a return to visibility come here. Keeping an existing player prevents a
    // second loop, which would play over the first and leave one of them without a reference to
    // stop it.
    this.music ??= playSpecificSoundEffectLoop("calling_bgm.mp3");
  }

  private stopMusic(): void {
    this.music?.stop();
    // Clearing the field lets the next call to playMusic create a new player; otherwise the music
    // would stay silent after the page returns.
    this.music = null;
  }

  protected override onVisibilityChange(isVisible: boolean): void {
    if (isVisible) this.playMusic();
    else this.stopMusic();
  }

  protected override dispose(): void {
    // Without this, a partner who answers early would still be followed by a late timeout that
    // ends the call, or by music from a page that is gone.
    for (const timer of this.timers) timer.cancel();
    this.stopMusic();
    super.dispose();
  }

  protected build(): ReactNode {
    // The default picture replaces an undefined avatar, and both the background and the round
    // picture use the result.
    const { avatar = defaultAvatarUrl, onButtonClick } = this.props;
    // The blurred picture takes 100 - 2 * 44 = 12% of each side and is scaled by 10 to 120%, so
    // its soft edges fall outside the clipped page. The scaling also turns the blur of 1.5px into
    // about 15px.
    return (
      <Stack height="100%" color={0xff9e9e9e} clip>
        <div style={blurred}>
          <AdvancedImage url={avatar} width="100%" height="100%" fit="cover" />
        </div>
        <div className="fill" style={{ background: "#0000004c" }} />
        <Column height="100%">
          <Box flex={10} />
          <Text size={20} color={white}>
            正在连接中...
          </Text>
          <Box flex={4} />
          <Stack width={294} height={294}>
            <div className="place-center">
              <RippleWidget radius={90} maxRadius={197} color={white} startOpacity={0.4} />
            </div>
            <div className="place-center">
              <QZCircleAvatar radius={83} avatarUrl={avatar} />
            </div>
          </Stack>
          <Box flex={7} />
          <Tap width={160} height={52} radius={26} color={yellow} onTap={onButtonClick}>
            <Box height="100%" align="center">
              <Text size={16} weight={700} color={dark}>
                取消连接
              </Text>
            </Box>
          </Tap>
          <Box flex={9} />
        </Column>
        <Box left={16} top={this.padding.top + 32}>
          <CircleFlatButton label="关闭" onPressed={onButtonClick}>
            {asset(Images.closeIcon)}
          </CircleFlatButton>
        </Box>
      </Stack>
    );
  }
}
