/*
 * Moves one line of text across the screen in an endless loop, with a controller that drives a
 * transform and no rebuild of the text for each step.
 */
import type { CSSProperties, ReactNode } from "react";
import { QZFonts } from "@/common/constant/fonts";
import { getTextWidth } from "@/common/util/ui_utils";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const edge = "rgb(0 0 0 / 60%)";
// A stroke would cover the letters in older browsers.
const outline: CSSProperties = {
  textShadow: `0.5px 0 ${edge}, -0.5px 0 ${edge}, 0 0.5px ${edge}, 0 -0.5px ${edge}`,
  pointerEvents: "none",
};

/** A line that passes over the pictures from right to left, again and again. */
export class ChatTipDanMu extends State<{ text: string }> {
  private run!: AnimationController;

  protected override initState(): void {
    // Owned by the state, which ties the endless animation to the life of the component.
    this.run = this.own(new AnimationController({ duration: 10_000 }));
    void this.run.repeat();
  }

  protected build(): ReactNode {
    const { text } = this.props;
    // The percentages refer to the text's own width. For a text of 150 on a screen of 375, start
    // is 2.5: the value 0 gives 250%, the right edge, and 1 gives -110%, just past the left edge.
    const start = this.context.screen.width / getTextWidth(text, 15);
    const slide = (value: number) => ({
      transform: `translateX(${100 * (start - (start + 1.1) * value)}%)`,
    });
    return (
      <Box width="max-content">
        <Animated by={this.run} style={slide}>
          <div style={outline}>
            <Text size={16} weight={QZFonts.medium} color={0xe6ffffff}>
              {text}
            </Text>
          </div>
        </Animated>
      </Box>
    );
  }
}
