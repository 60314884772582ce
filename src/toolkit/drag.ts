export interface DragHandlers {
  axis: "x" | "y";
  /** Whether a drag may begin with this touch; the touch itself goes on to what lies under it. */
  accepts?: (event: PointerEvent) => boolean;
  /**
   * Whether the drag that begins, in this direction, is taken: 1 to the right or down, else -1.
   * Undefined leaves it open: the next move asks again.
   */
  takes?: (direction: 1 | -1) => boolean | undefined;
  /** Comes before the recognisers inside the element, which otherwise have the first choice. */
  goesFirst?: boolean;
  onStart?: () => void;
  /** The way since the last call, in pixels along the axis. */
  onUpdate: (delta: number) => void;
  /** The speed of the release in pixels per second; 0 when the touch was taken away. */
  onEnd: (velocity: number) => void;
}

/** The moves that drag something already: a finger drags one thing at a time. */
const taken = new WeakSet<Event>();

const slop = 8;
const velocityWindow = 100;

interface Sample {
  time: number;
  position: number;
}

/** The slope of a straight line through the last samples. */
function velocityOf(samples: readonly Sample[], now: number): number {
  const recent = samples.filter((sample) => now - sample.time <= velocityWindow);
  if (recent.length < 2) return 0;
  const time = recent.reduce((sum, each) => sum + each.time, 0) / recent.length;
  const position = recent.reduce((sum, each) => sum + each.position, 0) / recent.length;
  let covariance = 0;
  let variance = 0;
  for (const each of recent) {
    covariance += (each.time - time) * (each.position - position);
    variance += (each.time - time) ** 2;
  }
  return variance === 0 ? 0 : (covariance / variance) * 1000;
}

/**
 * Recognises drags along one axis on `element`, whose `touch-action` must leave that axis to the
 * page. Ends when the returned function is called.
 */
export function recogniseDrags(element: HTMLElement, handlers: DragHandlers): () => void {
  let pointer: number | undefined;
  let dragging = false;
  let start = { x: 0, y: 0 };
  let last = 0;
  let samples: Sample[] = [];

  const along = (event: PointerEvent) => (handlers.axis === "x" ? event.clientX : event.clientY);

  const down = (event: PointerEvent) => {
    if (pointer !== undefined || event.button !== 0 || handlers.accepts?.(event) === false) return;
    pointer = event.pointerId;
    dragging = false;
    start = { x: event.clientX, y: event.clientY };
    samples = [];
  };

  const move = (event: PointerEvent) => {
    if (event.pointerId !== pointer) return;
    // The button may have been released outside the window.
    if (event.buttons === 0) {
      end(event);
      return;
    }
    const position = along(event);
    if (!dragging) {
      if (taken.has(event)) {
        pointer = undefined;
        return;
      }
      const x = Math.abs(event.clientX - start.x);
      const y = Math.abs(event.clientY - start.y);
      if (Math.max(x, y) < slop) return;
      const direction = position > (handlers.axis === "x" ? start.x : start.y) ? 1 : -1;
      const isAlong = x > y === (handlers.axis === "x");
      const takes = isAlong && (handlers.takes ? handlers.takes(direction) : true);
      if (takes === undefined) return;
      if (!takes) {
        pointer = undefined;
        return;
      }
      dragging = true;
      element.setPointerCapture(event.pointerId);
      last = position;
      handlers.onStart?.();
    }
    taken.add(event);
    samples.push({ time: event.timeStamp, position });
    handlers.onUpdate(position - last);
    last = position;
  };

  const end = (event: PointerEvent) => {
    if (event.pointerId !== pointer) return;
    pointer = undefined;
    if (!dragging) return;
    dragging = false;
    if (event.type === "pointerup") swallowNextClick();
    handlers.onEnd(event.type === "pointerup" ? velocityOf(samples, event.timeStamp) : 0);
  };

  // Without this Chromium swallows the first tap after a flick.
  const keepTouch = (event: TouchEvent) => {
    if (dragging && event.cancelable) event.preventDefault();
  };

  const listening = new AbortController();
  const { signal } = listening;
  const capture = handlers.goesFirst ?? false;
  element.addEventListener("pointerdown", down, { capture: true, signal });
  element.addEventListener("pointermove", move, { capture, signal });
  element.addEventListener("pointerup", end, { capture: true, signal });
  element.addEventListener("pointercancel", end, { capture: true, signal });
  element.addEventListener("touchmove", keepTouch, { passive: false, signal });
  return () => listening.abort();
}

/** The click that the browser makes of a drag's release is no tap. */
function swallowNextClick(): void {
  const swallow = (event: MouseEvent) => {
    event.stopPropagation();
    event.preventDefault();
  };
  window.addEventListener("click", swallow, { capture: true, once: true });
  setTimeout(() => window.removeEventListener("click", swallow, { capture: true }), 0);
}
