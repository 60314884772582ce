/*
 * Counts right answers in a row and shows a cheer for each of them, for 1100 ms. Its owner drives
 * it by calling `updateGreatCount` after an answer and `startOver` for a new learner.
 */
import type { ReactNode } from "react";
import { playSoundEffect } from "@/common/util/audio_player";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import { EncourageEffectWidget } from "@/word/component/encourage_effect_widget";

const stay = 1100;

/** Cheers for right answers in a row. */
export class GreatCounterWidget extends State {
  private count = 0;
  private isShown = false;

  /** Another learner begins a row of her own. */
  startOver(): void {
    this.setState(() => {
      this.count = 0;
      this.isShown = false;
    });
  }

  /**
   * The sound is played for either verdict. Right, right, wrong, right ends with a count of 1.
   */
  updateGreatCount(right: boolean): void {
    playSoundEffect(right);
    if (!right) {
      this.count = 0;
      return;
    }
    this.setState(() => {
      this.count++;
      this.isShown = true;
    });
    this.own(Timer.once(stay, () => this.setState(() => (this.isShown = false))));
  }

  protected build(): ReactNode {
    // The count as key mounts a new widget for each right answer, so that its animations play from
    // the start.
    return this.isShown && <EncourageEffectWidget key={this.count} count={this.count} />;
  }
}
