/*
 * Scales its children up to 1.04 and back within 200 ms. The controller starts in `initState`, so
 * later rebuilds with other children don't play it again.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

const curve = cubic(0.66, 0, 0.34, 1);

/**
 * Folds the progress into a way up and a way back, each eased by `curve`. At 0.25 the share is 0.5
 * and the scale 1.02; at 0.5 it peaks at 1.04.
 */
const swell = (value: number) => {
  const share = value < 0.5 ? 2 * value : 2 - 2 * value;
  return { transform: `scale(${1 + 0.04 * curve(share)})` };
};

/** Lets its content swell once, as soon as it is there. */
export class AnswerRightEffect extends State<{ children: ReactNode }> {
  private animation!: AnimationController;

  protected override initState(): void {
    this.animation = this.own(new AnimationController({ duration: 200 }));
    void this.animation.forward();
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.animation} style={swell}>
        {this.props.children}
      </Animated>
    );
  }
}
