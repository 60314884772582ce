/*
 * Runs one controller from 0 to 3 in three seconds, so its value is the time in seconds. From that
 * value the listener picks the digit and `pop` the scale. Each new digit plays a sound; at the end
 * `onCompleted` is called first, and then "hero_start" is posted for listeners elsewhere.
 */
import type { ReactNode } from "react";
import { playSpecificSoundEffect } from "@/common/util/audio_player";
import { NotificationCenter } from "@/common/util/notification_center";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import type { SoundPlayer } from "@/toolkit/sound";
import { State } from "@/toolkit/state";
import { heroPicture } from "@/word/util/hero_picture";

interface HeroCountDownProps {
  onCompleted?: () => void;
  digitHeight?: number;
}

const digits = [3, 2, 1];
const seconds = digits.length;
/** Of each second, until its digit comes. */
const delay = 0.2;

/** The old digit shrinks away, and the new one pops in. */
function popScale(second: number): number {
  // Shrinks from 1 to 0, grows to 1.2, then settles at 1 from 0.6 on. The scale is 0 at 0.2, just
  // when `delay` lets the digit change, so the swap isn't seen; the two values must stay equal.
  if (second <= 0.2) return 1 - second / 0.2;
  if (second <= 0.4) return (1.2 * (second - 0.2)) / 0.2;
  return second <= 0.6 ? 1.2 - second + 0.4 : 1;
}

const pop = (time: number) => ({ transform: `scale(${time < seconds ? popScale(time % 1) : 1})` });

/** Counts 3, 2, 1 as soon as it is there. */
export class HeroCountDown extends State<HeroCountDownProps> {
  private time!: AnimationController;
  private digit: number | undefined;
  private tick: SoundPlayer | null = null;

  protected override initState(): void {
    const options = { duration: 1000 * seconds, upperBound: seconds };
    this.time = this.own(new AnimationController(options));
    // Before 0.2 the index is -1, which gives no digit. At 1.3 it is 1, so 2 is shown at a scale
    // of 0.6. At the end, 2.8 still gives index 2 and the digit 1.
    this.time.addListener(() => this.show(digits[Math.floor(this.time.value - delay)]));
    void this.time.forward().then(() => this.complete());
  }

  protected override dispose(): void {
    // Keeps the last sound from playing on after the countdown has been removed.
    this.tick?.stop();
  }

  private show(digit: number | undefined): void {
    // The listener runs far more often than the digit changes; without this check the sound would
    // start over at each call.
    if (digit === this.digit) return;
    this.setState(() => (this.digit = digit));
    this.tick?.stop();
    this.tick = playSpecificSoundEffect("hero_count_down.mp3");
  }

  private complete(): void {
    this.props.onCompleted?.();
    NotificationCenter.instance.postNotificationWithName("hero_start");
  }

  protected build(): ReactNode {
    const { digitHeight = 160 } = this.props;
    if (this.digit === undefined) return null;
    return (
      <Animated by={this.time} style={pop}>
        <Image
          name={heroPicture(`count_down_${this.digit}`)}
          height={digitHeight}
          label={String(this.digit)}
        />
      </Animated>
    );
  }
}
