import type { ReactNode } from "react";
import { twoDigits } from "@/common/util/number_text";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { Box, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text, type TextStyle } from "@/toolkit/text";

interface ScoreAnimationWidgetProps {
  score: number;
  scoreColor?: number | undefined;
  radius?: number;
  /** The size of the digits. */
  scoreFont?: number;
  /** The size of the unit. */
  textFont?: number;
  onAnimationDone?: (() => void) | undefined;
}

const overshoot = cubic(0.17, 0.89, 0.32, 1.27);

/** How far the part of the run from `begin` to `end` has come. */
const shareOf = (value: number, begin: number, end: number) =>
  Math.min(Math.max((value - begin) / (end - begin), 0), 1);

/** There is room for two digits. */
const scoreText = (score: number) => (score > 99 ? "99" : twoDigits(score));

/** Rolls a score in, shows it for a second and fades away. */
export class ScoreAnimationWidget extends State<ScoreAnimationWidgetProps> {
  private digits = "";
  private roll!: AnimationController;
  private fadeOut!: AnimationController;

  protected override initState(): void {
    this.digits = scoreText(this.props.score);
    this.roll = this.own(new AnimationController({ duration: 1583 }));
    this.fadeOut = this.own(new AnimationController({ duration: 100 }));
    this.roll.addStatusListener((status) => {
      if (status === "completed") void this.fadeOut.forward();
    });
    this.fadeOut.addStatusListener((status) => {
      if (status === "completed") this.props.onAnimationDone?.();
    });
    void this.roll.forward();
  }

  private character(text: string, begin: number, style: TextStyle): ReactNode {
    const rise = (value: number) => {
      const share = overshoot(shareOf(value, begin, begin + 0.158));
      return { transform: `translateY(${(1 - share) * 58}%)`, opacity: share };
    };
    return (
      <Animated by={this.roll} style={rise}>
        <Text color={this.props.scoreColor ?? 0xff2a4dff} {...style}>
          {text}
        </Text>
      </Animated>
    );
  }

  protected build(): ReactNode {
    const { radius = 25, scoreFont = 18, textFont = 12 } = this.props;
    const [tens = "", ones = ""] = this.digits;
    const digit = { size: scoreFont, family: "DINAlternate" };
    return (
      <Animated by={this.fadeOut} style={(value) => ({ opacity: 1 - value })}>
        <Animated by={this.roll} style={(value) => ({ opacity: shareOf(value, 0, 0.105) })}>
          <Box
            width={2 * radius}
            height={2 * radius}
            radius={radius}
            color={0xffffffff}
            align="center"
          >
            <Row cross="baseline">
              {this.digits !== "00" && this.character(tens, 0.105, digit)}
              {this.character(ones, 0.158, digit)}
              {this.character("分", 0.21, { size: textFont, weight: 400 })}
            </Row>
          </Box>
        </Animated>
      </Animated>
    );
  }
}
