import type { Navigator } from "@/toolkit/navigator";
import type { Route } from "@/toolkit/route";

const doubleTapTime = 400;
const doubleTapReach = 40;

/**
 * Keeps the second tap of a double tap from what the first one has opened, and from what it has laid
 * bare by closing what was above.
 */
export function dropStrayTaps(screen: HTMLElement, navigator: Navigator): () => void {
  let last: { time: number; x: number; y: number; top: Route | undefined } | undefined;
  const look = (event: MouseEvent) => {
    const { clientX: x, clientY: y, timeStamp: time, detail } = event;
    // Clicks of the keyboard have no place.
    if (detail === 0) return;
    const isSecond =
      last !== undefined &&
      time - last.time < doubleTapTime &&
      Math.hypot(x - last.x, y - last.y) < doubleTapReach;
    const top = isSecond ? last?.top : navigator.top;
    last = { time, x, y, top };
    if (top === navigator.top) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  screen.addEventListener("click", look, true);
  return () => screen.removeEventListener("click", look, true);
}
