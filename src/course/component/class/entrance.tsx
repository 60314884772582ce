import type { ReactNode } from "react";
import { Animated, type MovingStyle } from "@/toolkit/animated";
import { AnimationController, springMotion } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

interface EntranceProps {
  /** Without one the content springs into place. */
  duration?: number;
  style: (value: number) => MovingStyle;
  children: ReactNode;
}

const spring = { mass: 1, stiffness: 320, damping: 20, from: 0, to: 1, velocity: 0 };

/** Moves its content into place when it appears. */
export class Entrance extends State<EntranceProps> {
  private readonly animation = this.own(new AnimationController());

  protected override initState(): void {
    const { duration } = this.props;
    if (duration === undefined) void this.animation.animateWith(springMotion(spring), 1);
    else void this.animation.animateTo(1, { duration });
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.animation} style={this.props.style}>
        {this.props.children}
      </Animated>
    );
  }
}
