/*
 * Stays hidden until its animation has loaded, then shows it on a dimmed ground and calls onEnd
 * once the reported duration has passed.
 */
import type { ReactNode } from "react";
import { Box } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import { heroBarrierColor } from "@/word/component/hero_dialog_parts";

/** Plays over the page when a card has saved the player. */
export class HeroRevivalEffect extends State<{ onEnd: () => void }> {
  /**
   * The animation is mounted even while this is false, because its onLoaded is what sets it.
   */
  private isLoaded = false;

  private readonly play = (duration: number): void => {
    // The timer belongs to the view. The end is taken from the duration, not from a signal of the
    // animation.
    this.own(Timer.once(duration, this.props.onEnd));
    this.setState(() => (this.isLoaded = true));
  };

  protected build(): ReactNode {
    return (
      <div className="fill" hidden={!this.isLoaded}>
        <Box height="100%" color={heroBarrierColor} align="center">
          <Lottie name="assets/lottie/resurrection_card.zip" width="100%" onLoaded={this.play} />
        </Box>
      </div>
    );
  }
}
