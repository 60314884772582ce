import type { Navigator } from "@/toolkit/navigator";
import type { Route } from "@/toolkit/route";

/** The longest pause between the taps of a double tap. */
const doubleTapTime = 400;
const doubleTapReach = 40;

const buttons =
  ":is([role=button], [role=tab], [role=checkbox], [role=radio], [role=switch], [role=link], " +
  "button, a, input):not([aria-disabled=true])";

interface LastTap {
  x: number;
  y: number;
  time: number;
  /** What it was meant for. */
  top: Route | undefined;
  button: Element | undefined;
}

/**
 * Keeps the second tap of a double tap from what the first one has opened, and from what it has laid
 * bare by closing what was above.
 */
export function dropStrayTaps(screen: HTMLElement, navigator: Navigator): () => void {
  let last: LastTap | undefined;
  const look = (event: MouseEvent) => {
    const { clientX: x, clientY: y, timeStamp: time, detail, target } = event;
    // Clicks of the keyboard have no place.
    if (detail === 0) return;
    const { top } = navigator;
    const button = buttonAt(target);
    const isStray =
      last !== undefined &&
      time - last.time < doubleTapTime &&
      Math.hypot(x - last.x, y - last.y) < doubleTapReach &&
      (top !== last.top || hasTakenPlace(button, last));
    last = isStray ? undefined : { x, y, time, top, button };
    if (!isStray) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  screen.addEventListener("click", look, true);
  return () => screen.removeEventListener("click", look, true);
}

/** Whether the button lies by now where another one was tapped. */
function hasTakenPlace(button: Element | undefined, { x, y, button: tapped }: LastTap): boolean {
  if (!tapped || !button || button === tapped) return false;
  return buttonAt(document.elementFromPoint(x, y)) === button;
}

function buttonAt(target: EventTarget | null): Element | undefined {
  return (target instanceof Element && target.closest(buttons)) || undefined;
}
