import type { Navigator } from "@/toolkit/navigator";
import type { Route } from "@/toolkit/route";

/** The longest pause between the taps of a double tap. */
const doubleTapTime = 400;
const doubleTapReach = 40;
/** Whoever taps on and on is heard again after it. */
const longestSilence = 800;

const buttons =
  ":is([role=button], [role=tab], [role=checkbox], [role=radio], [role=switch], [role=link], " +
  "button, a, input):not([aria-disabled=true])";

interface HeardTap {
  x: number;
  y: number;
  time: number;
  /** What it was meant for. */
  top: Route | undefined;
  button: Element | undefined;
}

/**
 * Keeps the quick taps after a first one from what that has opened, and from what it has laid bare by
 * closing what was above.
 */
export function dropStrayTaps(screen: HTMLElement, navigator: Navigator): () => void {
  let heard: HeardTap | undefined;
  /** When the last one was, heard or not. */
  let lastTime = 0;
  const look = (event: MouseEvent) => {
    const { clientX: x, clientY: y, timeStamp: time, detail, target } = event;
    // Clicks of the keyboard have no place.
    if (detail === 0) return;
    const { top } = navigator;
    const button = buttonAt(target);
    const isStray =
      heard !== undefined &&
      time - lastTime < doubleTapTime &&
      time - heard.time < longestSilence &&
      Math.hypot(x - heard.x, y - heard.y) < doubleTapReach &&
      (top !== heard.top || hasTakenPlace(button, heard));
    lastTime = time;
    if (!isStray) {
      heard = { x, y, time, top, button };
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  screen.addEventListener("click", look, true);
  return () => screen.removeEventListener("click", look, true);
}

/** Whether the button lies by now where another one was tapped. */
function hasTakenPlace(button: Element | undefined, { x, y, button: tapped }: HeardTap): boolean {
  if (!tapped || !button || button === tapped) return false;
  return buttonAt(document.elementFromPoint(x, y)) === button;
}

function buttonAt(target: EventTarget | null): Element | undefined {
  return (target instanceof Element && target.closest(buttons)) || undefined;
}
