import type { AnimationController } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";

interface FingerOptions {
  axis: "x" | "y";
  /** The way of the finger by which the value goes up by 1; below 0 for a way to the left or up. */
  pixels: () => number;
  /** Keeps the value where it may go. */
  limit?: (value: number) => number;
  accepts?: () => boolean;
  onStart?: () => void;
  /** The speed of the release in values per second. */
  onEnd: (velocity: number) => void;
}

/** Lets a finger on `element` drive a value, until the returned function is called. */
export function driveByFinger(
  element: HTMLElement,
  value: AnimationController,
  { pixels, limit = (place) => place, onEnd, ...options }: FingerOptions,
): () => void {
  return recogniseDrags(element, {
    ...options,
    onUpdate: (way: number) => (value.value = limit(value.value + way / pixels())),
    onEnd: (velocity: number) => onEnd(velocity / pixels()),
  });
}
