import { recogniseDrags } from "@/toolkit/drag";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { eachFrame } from "@/toolkit/frame";

interface TouchScrollOptions {
  /** How soon a flung list comes to rest; 0.015 unless it is given. */
  friction?: number;
  /** Whether the list takes the drag that begins: 1 is downwards, -1 upwards. */
  takes?: (direction: 1 | -1, offset: number) => boolean;
}

/**
 * Scrolls the lists in `element`, of the class "touch-scroll", by finger. Once a browser scrolls
 * by itself it never gives the finger back, so that nothing else could take a drag over.
 */
export function scrollByTouch(element: HTMLElement, options: TouchScrollOptions = {}): () => void {
  const { friction, takes } = options;
  let list: HTMLElement | undefined;
  let offset = 0;
  let stopFling: (() => void) | undefined;
  let tapStopsFling = false;

  /** Answers whether there was room to go there. */
  const scrollTo = (target: number) => {
    if (!list) return false;
    offset = Math.min(Math.max(target, 0), list.scrollHeight - list.clientHeight);
    list.scrollTop = offset;
    return offset === target;
  };

  const stop = () => {
    stopFling?.();
    stopFling = undefined;
  };

  const fling = (velocity: number) => {
    const { distance, duration } = flingOf(velocity, friction);
    if (distance === 0) return;
    const motion = flingMotion(offset, offset + distance, duration);
    let start: number | undefined;
    stopFling = eachFrame((time) => {
      start ??= time;
      const { value, done } = motion(time - start);
      if (!scrollTo(value) || done) stop();
    });
  };

  const stopDrags = recogniseDrags(element, {
    axis: "y",
    accepts: ({ target }) => {
      tapStopsFling = stopFling !== undefined;
      stop();
      list = scrollerAt(target, element);
      return true;
    },
    takes: (direction) => takes?.(direction, list?.scrollTop ?? 0) ?? true,
    onStart: () => {
      tapStopsFling = false;
      offset = list?.scrollTop ?? 0;
    },
    onUpdate: (delta) => scrollTo(offset - delta),
    onEnd: (velocity) => fling(-velocity),
  });
  const swallowStop = (event: MouseEvent) => {
    if (tapStopsFling) event.stopPropagation();
    tapStopsFling = false;
  };
  element.addEventListener("click", swallowStop, { capture: true });
  return () => {
    stop();
    stopDrags();
    element.removeEventListener("click", swallowStop, { capture: true });
  };
}

/** The list under a touch that scrolls up and down; `element` may be it or hold it. */
export function scrollerAt(
  target: EventTarget | null,
  element: HTMLElement,
): HTMLElement | undefined {
  let each = target instanceof Element ? target : null;
  for (; each && element.contains(each); each = each.parentElement) {
    if (!(each instanceof HTMLElement) || each.scrollHeight <= each.clientHeight) continue;
    if (/auto|scroll/.test(getComputedStyle(each).overflowY)) return each;
  }
  return undefined;
}
