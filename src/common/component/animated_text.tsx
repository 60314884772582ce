import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, curved, type Curve } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text, type TextStyle } from "@/toolkit/text";

type Direction = "up" | "down" | "left" | "right";

interface AnimatedTextProps {
  text: string;
  /** Where the old text goes. */
  direction: Direction;
  style: TextStyle;
  alignment?: "left" | "center" | "right";
  duration?: number;
  curve?: Curve;
}

const ways: Record<Direction, [x: number, y: number]> = {
  up: [0, -1],
  down: [0, 1],
  left: [-1, 0],
  right: [1, 0],
};

export const slidingCurve = cubic(0.32, 0.94, 0.6, 1);

/** Slides a new text in and the old one out. */
export class AnimatedText extends State<AnimatedTextProps> {
  private animation!: AnimationController;
  private texts: [old: string, current: string] = ["", ""];

  protected override initState(): void {
    const { duration = 500, text } = this.props;
    this.animation = this.own(new AnimationController({ duration, value: 1 }));
    this.texts = ["", text];
  }

  protected override didUpdateWidget(old: AnimatedTextProps): void {
    if (old.text === this.props.text) return;
    this.texts = [old.text, this.props.text];
    void this.animation.forward({ from: 0 });
  }

  protected build(): ReactNode {
    const { direction, style, alignment = "center", curve = slidingCurve } = this.props;
    const [x, y] = ways[direction];
    const by = curved(this.animation, curve);
    const place = (share: number) => ({
      transform: `translate(${x * share * 100}%, ${y * share * 100}%)`,
    });
    const [old, current] = this.texts;
    const line = (text: string) => (
      <Box align={alignment}>
        <Text {...style} maxLines={1}>
          {/* A blank keeps the height of the line. */}
          {text || " "}
        </Text>
      </Box>
    );
    return (
      <div style={{ position: "relative", overflow: "hidden" }}>
        <Animated key={`old ${direction}`} by={by} className="fill" style={place}>
          {line(old)}
        </Animated>
        <Animated key={`new ${direction}`} by={by} style={(value) => place(value - 1)}>
          {line(current)}
        </Animated>
      </div>
    );
  }
}
