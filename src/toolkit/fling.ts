import type { Motion } from "@/toolkit/animation";

const usualFriction = 0.015;
const slowest = 50;
// Chosen so that lists feel as those of the phone itself.
const grip = 148_000;
const slowing = Math.log(0.78) / Math.log(0.9) - 1;

/** How far and how long something flung at `velocity`, in pixels per second, goes on. */
export function flingOf(velocity: number, friction = usualFriction) {
  if (Math.abs(velocity) < slowest) return { distance: 0, duration: 0 };
  const seconds = (Math.abs(velocity) / (friction * grip)) ** (1 / slowing);
  return { distance: (velocity * seconds) / 3, duration: seconds * 1000 };
}

/** Goes from `from` to `to`, slowing down as a list that was flung. */
export function flingMotion(from: number, to: number, duration: number): Motion {
  return (elapsed) => {
    const rest = 1 - Math.min(elapsed / duration, 1);
    return { value: to - (to - from) * rest ** 3, done: rest === 0 };
  };
}
