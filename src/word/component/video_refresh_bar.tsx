import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, curved } from "@/toolkit/animation";
import { Hairline } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

const easeOutSine = cubic(0.39, 0.575, 0.565, 1);

/** A thin line that runs while a video has not started yet. */
export class VideoRefreshBar extends State {
  private readonly animation = this.own(new AnimationController({ duration: 800 }));
  private readonly progress = curved(this.animation, easeOutSine);

  startAnimation(): void {
    if (this.mounted && !this.animation.isAnimating) void this.animation.repeat();
  }

  stopAnimation(): void {
    if (this.mounted && this.animation.isAnimating) this.animation.reset();
  }

  protected build(): ReactNode {
    const line = (value: number) => ({ transform: `scaleX(${value})`, opacity: 1 - value });
    return (
      <Animated by={this.progress} style={line}>
        <Hairline color={0xffffffff} />
      </Animated>
    );
  }
}
