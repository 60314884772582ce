/*
 * Draws a white disc whose ring is filled by a single animation, and reports the seconds passed
 * while it runs. The animation starts by itself with autoAnimation; otherwise playAnimation has to
 * be called.
 */
import type { ReactNode } from "react";
import { ProgressRing } from "@/common/component/progress_ring";
import { blue } from "@/common/constant/colors";
import { AnimationController } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

interface CircleBarProps {
  duration: number;
  autoAnimation?: boolean;
  /** Told the whole seconds that have passed, at every frame. */
  onProgress?: (seconds: number) => void;
}

const startShare = 1 / 360;

/** A white disc with a ring that fills once. */
export class CircleBar extends State<CircleBarProps> {
  private animation!: AnimationController;
  private seconds = 0;

  protected override initState(): void {
    const { duration, autoAnimation } = this.props;
    // The duration is in milliseconds and read only once, so a later change of the prop has no
    // effect.
    this.seconds = duration / 1000;
    this.animation = this.own(new AnimationController({ duration, value: startShare }));
    this.animation.addListener(() => {
      if (!this.mounted) return;
      // With a duration of 5000, a value of 0.5 is 2.5 seconds and reports 2.
      this.props.onProgress?.(Math.trunc(this.seconds * this.animation.value));
    });
    if (autoAnimation) void this.playAnimation();
  }

  playAnimation(): Promise<void> {
    // Starting from 0 drops the initial share, and lets a later call fill the ring anew.
    return this.animation.forward({ from: 0 });
  }

  protected build(): ReactNode {
    return (
      <Box width={48} height={48} radius={24} color={0xffffffff}>
        <ProgressRing
          by={this.animation}
          radius={24}
          strokeWidth={2}
          progressColor={blue}
          backgroundColor={0xffffffff}
          showsStart={false}
        />
      </Box>
    );
  }
}
