import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

interface BobbingProps {
  /** The ends of the way, as CSS lengths. */
  way: readonly [from: number, to: number];
  unit: "%" | "px";
  children: ReactNode;
}

/** Moves its content up and down, to catch the eye. */
export class Bobbing extends State<BobbingProps> {
  private readonly motion = this.own(new AnimationController({ duration: 550 }));

  protected override initState(): void {
    void this.motion.repeat({ reverse: true });
  }

  protected build(): ReactNode {
    const { way, unit, children } = this.props;
    const [from, to] = way;
    const place = (value: number) => ({
      transform: `translateY(${from + (to - from) * Curves.ease(value)}${unit})`,
    });
    return (
      <Animated by={this.motion} style={place}>
        {children}
      </Animated>
    );
  }
}
