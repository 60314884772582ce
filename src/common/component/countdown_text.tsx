import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { playSpecificSoundEffect } from "@/common/util/audio_player";
import { lengthText } from "@/common/util/date_text";
import { afterFrame } from "@/toolkit/frame";
import { Text, type TextStyle } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface CountdownTextProps {
  second: number;
  textStyle: TextStyle;
  onTimeout?: () => void;
  /** The clock ticks once so many seconds are left. */
  startPlayCountdownMusicSecond: number;
  leftTimeCallback?: (seconds: number) => void;
}

/** The minutes and seconds that are left. */
export class CountdownText extends SafeState<CountdownTextProps> {
  private left = 0;
  /** When 00:00 is reached; one second later the time is over. */
  private end = 0;

  protected override initState(): void {
    super.initState();
    this.left = this.props.second;
    afterFrame(() => {
      if (!this.mounted) return;
      this.end = performance.now() + this.left * 1000;
      this.own(Timer.periodic(1000, (timer) => this.tick(timer)));
    });
  }

  // Ticks may be missed, on a busy phone or under another page.
  private tick(timer: Timer): void {
    const left = Math.round((this.end - performance.now()) / 1000);
    if (left < 0) {
      timer.cancel();
      this.props.onTimeout?.();
    } else {
      this.setState(() => (this.left = left));
      const isLate = left <= Math.min(this.props.startPlayCountdownMusicSecond, 59);
      if (isLate) playSpecificSoundEffect("hero_count_down.mp3");
    }
    this.props.leftTimeCallback?.(this.left);
  }

  protected build(): ReactNode {
    return <Text {...this.props.textStyle}>{lengthText(this.left * 1000)}</Text>;
  }
}
