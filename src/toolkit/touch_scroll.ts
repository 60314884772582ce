import { recogniseDrags } from "@/toolkit/drag";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { eachFrame } from "@/toolkit/frame";

export interface TouchScrollOptions {
  /** How soon a flung list comes to rest; 0.015 unless it is given. */
  friction?: number | undefined;
  /** Whether the list takes the drag that begins: 1 is downwards, -1 upwards. */
  takes?: ((direction: 1 | -1, offset: number) => boolean) | undefined;
}

/**
 * Scrolls the lists in `element`, of the class "touch-scroll", by finger. Once a browser scrolls
 * by itself it never gives the finger back, so that nothing else could take a drag over.
 */
export function scrollByTouch(element: HTMLElement, options: TouchScrollOptions = {}): () => void {
  const { friction, takes } = options;
  let list: HTMLElement | undefined;
  // The browser rounds offsets, and the list may move its rows meanwhile.
  let offset = 0;
  let written = 0;
  let stopFling: (() => void) | undefined;
  let tapStopsFling = false;

  /** Answers whether there was room for the whole way. */
  const scrollBy = (way: number) => {
    if (!list) return false;
    const target = offset + list.scrollTop - written + way;
    offset = Math.min(Math.max(target, 0), list.scrollHeight - list.clientHeight);
    list.scrollTop = offset;
    written = list.scrollTop;
    return offset === target;
  };

  const stop = () => {
    stopFling?.();
    stopFling = undefined;
  };

  const fling = (velocity: number) => {
    const { distance, duration } = flingOf(velocity, friction);
    if (distance === 0) return;
    const motion = flingMotion(0, distance, duration);
    let start: number | undefined;
    let last = 0;
    stopFling = eachFrame((time) => {
      start ??= time;
      const { value, done } = motion(time - start);
      // A list that jumps hides its overflow for a moment.
      const isJumping = list?.style.overflowY === "hidden";
      if (isJumping || !scrollBy(value - last) || done) stop();
      last = value;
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
      offset = written = list?.scrollTop ?? 0;
    },
    onUpdate: (delta) => scrollBy(-delta),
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
