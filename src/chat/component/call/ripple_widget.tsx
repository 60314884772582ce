/*
 * Draws four discs that swell from one radius to another while fading out, over and over. Each has
 * its own controller with the same duration, and staggered timers start them so that they stay a
 * quarter of a cycle apart.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

interface RippleWidgetProps {
  /** Where each disc begins and ends. */
  radius: number;
  maxRadius: number;
  color: number;
  startOpacity: number;
}

const circleCount = 4;
const duration = 3000;

/** Discs that grow and fade, one after the other. */
export class RippleWidget extends State<RippleWidgetProps> {
  private readonly circles: AnimationController[] = [];

  protected override initState(): void {
    for (let index = 0; index < circleCount; index++) {
      const circle = this.own(new AnimationController({ duration }));
      // The starts fall at 0, 750, 1500 and 2250 ms.
      this.own(Timer.once((index * duration) / circleCount, () => void circle.repeat()));
      this.circles.push(circle);
    }
  }

  protected build(): ReactNode {
    const { radius, maxRadius, color, startOpacity } = this.props;
    const size = 2 * maxRadius;
    // Each disc is laid out at its largest and scaled down, so the layout stays still. From radius
    // 40 to 100, the scale is 0.4 at the start and 0.7 halfway, where half of startOpacity is
    // left.
    const grow = (value: number) => ({
      transform: `scale(${(radius + (maxRadius - radius) * value) / maxRadius})`,
      // Before its start it is not to be seen.
      opacity: value === 0 ? 0 : startOpacity * (1 - value),
    });
    return (
      <Stack minWidth={size} height={size}>
        {this.circles.map((circle, index) => (
          <Animated key={index} by={circle} className="fill" style={grow}>
            <Box width={size} height={size} radius={maxRadius} color={color} />
          </Animated>
        ))}
      </Stack>
    );
  }
}
