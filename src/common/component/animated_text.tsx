import type { ReactNode } from "react";
import { type Direction, slidingCurve, SlidingPair } from "@/common/component/sliding_pair";
import { AnimationController, curved, type Curve } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text, type TextStyle } from "@/toolkit/text";

interface AnimatedTextProps {
  text: string;
  /** Where the old text goes. */
  direction: Direction;
  style: TextStyle;
  alignment?: "left" | "center" | "right";
  duration?: number;
  curve?: Curve;
}

/** Slides a new text in and the old one out. */
export class AnimatedText extends State<AnimatedTextProps> {
  private animation!: AnimationController;
  private old = "";

  protected override initState(): void {
    const { duration = 500 } = this.props;
    this.animation = this.own(new AnimationController({ duration, value: 1 }));
  }

  protected override didUpdateWidget(old: AnimatedTextProps): void {
    if (old.text === this.props.text) return;
    this.old = old.text;
    void this.animation.forward({ from: 0 });
  }

  protected build(): ReactNode {
    const { text, direction, style, alignment = "center", curve = slidingCurve } = this.props;
    const line = (shown: string) => (
      <Box align={alignment}>
        <Text {...style} maxLines={1}>
          {/* A blank keeps the height of the line. */}
          {shown || " "}
        </Text>
      </Box>
    );
    return (
      <SlidingPair
        by={curved(this.animation, curve)}
        direction={direction}
        old={line(this.old)}
        current={line(text)}
      />
    );
  }
}
