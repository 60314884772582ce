import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, cubic } from "@/toolkit/animation";
import "@/common/component/sliding_pair.css";

export type Direction = "up" | "down" | "left" | "right";

interface SlidingPairProps {
  by: Animation;
  /** Where the old view goes. */
  direction: Direction;
  old: ReactNode;
  current: ReactNode;
  height?: number;
}

const ways: Record<Direction, [x: number, y: number]> = {
  up: [0, -1],
  down: [0, 1],
  left: [-1, 0],
  right: [1, 0],
};

export const slidingCurve = cubic(0.32, 0.94, 0.6, 1);

/** One view slides out of its place while the next one slides in. */
export function SlidingPair({ by, direction, old, current, height }: SlidingPairProps) {
  const [x, y] = ways[direction];
  const at = (share: number) => ({
    transform: `translate(${x * share * 100}%, ${y * share * 100}%)`,
  });
  return (
    <div className="sliding-pair" style={{ height }}>
      <div inert>
        <Animated by={by} style={at}>
          {old}
        </Animated>
      </div>
      <div>
        <Animated by={by} style={(value) => at(value - 1)}>
          {current}
        </Animated>
      </div>
    </div>
  );
}
