import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { afterFrame } from "@/toolkit/frame";
import { Text, type TextStyle } from "@/toolkit/text";
import { playSpecificSoundEffect } from "@/word/util/audio_player";

interface CountdownTextProps {
  second: number;
  textStyle: TextStyle;
  onTimeout?: () => void;
  /** The clock ticks once so many seconds are left. */
  startPlayCountdownMusicSecond: number;
  leftTimeCallback?: (seconds: number) => void;
}

const twoDigits = (count: number) => String(count).padStart(2, "0");

/** The minutes and seconds that are left. */
export class CountdownText extends SafeState<CountdownTextProps> {
  private left = 0;

  protected override initState(): void {
    super.initState();
    this.left = this.props.second;
    afterFrame(() => {
      if (!this.mounted) return;
      this.createTimerPeriodicBindingState(1000, (timer) => {
        if (this.left > 0) {
          this.countDown();
        } else {
          this.cancelTimer(timer);
          this.props.onTimeout?.();
        }
        this.props.leftTimeCallback?.(this.left);
      });
    });
  }

  private countDown(): void {
    this.setState(() => this.left--);
    const isLate = this.left <= Math.min(this.props.startPlayCountdownMusicSecond, 59);
    if (isLate) playSpecificSoundEffect("hero_count_down.mp3");
  }

  protected build(): ReactNode {
    const minutes = Math.floor(this.left / 60);
    return (
      <Text {...this.props.textStyle}>{`${twoDigits(minutes)}:${twoDigits(this.left % 60)}`}</Text>
    );
  }
}
