import type { Navigator } from "@/toolkit/navigator";
import type { Route } from "@/toolkit/route";

/** The longest pause between the taps of a double tap. */
export const doubleTapTime = 400;
const doubleTapReach = 40;
/** Whoever goes on tapping has seen by then what is new. */
const longestSeries = 800;

interface LastTap {
  x: number;
  y: number;
  time: number;
  /** When a view last got a tap of the series. */
  heardTime: number;
  /** What it was meant for. */
  top: Route | undefined;
}

/**
 * Keeps the second tap of a double tap from what the first one has opened, and from what it has laid
 * bare by closing what was above.
 */
export function dropStrayTaps(screen: HTMLElement, navigator: Navigator): () => void {
  let last: LastTap | undefined;
  const look = (event: MouseEvent) => {
    const { clientX: x, clientY: y, timeStamp: time, detail } = event;
    // Clicks of the keyboard have no place.
    if (detail === 0) return;
    const isSecond =
      last !== undefined &&
      time - last.time < doubleTapTime &&
      time - last.heardTime < longestSeries &&
      Math.hypot(x - last.x, y - last.y) < doubleTapReach;
    const top = isSecond ? last?.top : navigator.top;
    const isStray = top !== navigator.top;
    last = { x, y, time, heardTime: isStray && last ? last.heardTime : time, top };
    if (!isStray) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  screen.addEventListener("click", look, true);
  return () => screen.removeEventListener("click", look, true);
}
