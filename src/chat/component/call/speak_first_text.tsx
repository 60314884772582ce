/*
 * Shows a short hint in the middle of a tile that fades in, holds and fades out in a single run,
 * started when it is mounted.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const fade = cubic(0.76, 0, 0.24, 1);

/**
 * Of 2000 ms, the first 400 fade in and the last 200 fade out. Clamping holds each factor at 1
 * while the other moves: at 0.1 the opacity is 0.5, and from 0.2 to 0.9 it is 1.
 */
const opacityAt = (value: number) => {
  const fadeIn = fade(Math.min(value / 0.2, 1));
  const fadeOut = 1 - fade(Math.max((value - 0.9) / 0.1, 0));
  return { opacity: fadeIn * fadeOut };
};

/** Tells the learner once that the first line is hers. */
export class SpeakFirstText extends State {
  private run!: AnimationController;

  protected override initState(): void {
    this.run = this.own(new AnimationController({ duration: 2000 }));
    void this.run.forward();
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.run} className="place-center" style={opacityAt}>
        <Text size={26} weight={QZFonts.medium} color={white}>
          你先说
        </Text>
      </Animated>
    );
  }
}
