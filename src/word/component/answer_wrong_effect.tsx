/*
 * Moves its children left and right by up to 4 px within 300 ms. The controller starts in
 * `initState`, and `shake` turns its progress into a shift.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

/**
 * Starts and ends with 0, so the content leaves from its place and returns to it.
 */
const offsets = [0, 4, -4, 4, -4, 0];
const steps = offsets.length - 1;
const curve = cubic(0.66, 0, 0.34, 1);

function shake(value: number): { transform: string } {
  // Five steps of 60 ms; the cap keeps progress 1 in the last one. At 0.1 the content is halfway
  // from 0 to 4, thus at 2 px.
  const step = Math.min(Math.floor(value * steps), steps - 1);
  const [from = 0, to = 0] = offsets.slice(step);
  return { transform: `translateX(${from + (to - from) * curve(value * steps - step)}px)` };
}

/** Shakes its content once, as soon as it is there. */
export class AnswerWrongEffect extends State<{ children: ReactNode }> {
  private animation!: AnimationController;

  protected override initState(): void {
    this.animation = this.own(new AnimationController({ duration: 300 }));
    void this.animation.forward();
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.animation} style={shake}>
        {this.props.children}
      </Animated>
    );
  }
}
