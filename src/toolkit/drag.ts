type Axis = "x" | "y";

interface Point {
  x: number;
  y: number;
}

interface Handlers<Way> {
  /** Whether a drag may begin with this touch; the touch itself goes on to what lies under it. */
  accepts?: (event: PointerEvent) => boolean;
  /** Whether there is a way to go: 1 is to the right or down, -1 to the left or up. */
  takes?: (direction: 1 | -1) => boolean;
  /** Comes before what lies inside the element, which otherwise has the first choice. */
  goesFirst?: boolean | (() => boolean);
  onStart?: () => void;
  /** The way since the last call, in pixels. */
  onUpdate: (delta: Way) => void;
  /** The speed of the release in pixels per second; 0 when the touch was taken away. */
  onEnd: (velocity: Way) => void;
}

/** Along both axes ways and speeds are points. */
type DragHandlers = ({ axis: Axis } & Handlers<number>) | ({ axis: "both" } & Handlers<Point>);

interface Recogniser extends Handlers<Point> {
  element: HTMLElement;
  axis: Axis | "both";
}

interface Sample extends Point {
  time: number;
}

interface Finger {
  pointer: number;
  target: Element | undefined;
  /** Who is asked, in this order, once the finger moves; an element may be a list. */
  asked: (Recogniser | Element)[];
  samples: Sample[];
  dragged?: Pick<Recogniser, "onUpdate" | "onEnd">;
  last: Point;
}

const slop = 8;
const velocityWindow = 100;
/** A list that has moved this short a time ago is still moving. */
const flingPause = 100;

const nothing = { onUpdate() {}, onEnd() {} };
const still: Point = { x: 0, y: 0 };

const recognisers = new Set<Recogniser>();
let finger: Finger | undefined;
/** Whether the last touch moved something, perhaps a list. */
let hasMoved = false;
/** The list that went on by itself after a touch, and when it last moved. */
let fling: { list?: EventTarget | null; time: number } | undefined;
/** Whether the click that the browser makes of the last touch is a tap. */
let isTap = true;

/**
 * Recognises drags on `element` until the returned function is called. Its `touch-action` must
 * leave the axis to the page. There is one finger, and one decision when it begins to move: from
 * the touched element outwards, the first recogniser or list with a way to go has it until the
 * release. Lists are scrolled by the browser.
 */
export function recogniseDrags(element: HTMLElement, handlers: DragHandlers): () => void {
  const recogniser = { element, ...alongBoth(handlers) };
  recognisers.add(recogniser);
  // Adding them again changes nothing.
  window.addEventListener("pointerdown", press, true);
  window.addEventListener("pointermove", move, true);
  window.addEventListener("pointerup", release, true);
  window.addEventListener("pointercancel", release, true);
  window.addEventListener("touchmove", keepTouch, { passive: false });
  window.addEventListener("touchend", beginFling, { capture: true, passive: true });
  window.addEventListener("scroll", followFling, { capture: true, passive: true });
  window.addEventListener("click", dropClick, true);
  window.addEventListener("dragstart", keepPicture);
  return () => {
    recognisers.delete(recogniser);
    if (finger?.dragged === recogniser) finger.dragged = nothing;
  };
}

/**
 * For what a resting finger has brought about: from here on it drags, scrolls and taps nothing.
 * Answers false when it was dragging something.
 */
export function takeTouch(): boolean {
  if (finger?.dragged) return false;
  isTap = false;
  if (finger) finger.dragged = nothing;
  return true;
}

function alongBoth(handlers: DragHandlers): Omit<Recogniser, "element"> {
  if (handlers.axis === "both") return handlers;
  const { axis, onUpdate, onEnd } = handlers;
  return {
    ...handlers,
    onUpdate: (delta) => onUpdate(delta[axis]),
    onEnd: (velocity) => onEnd(velocity[axis]),
  };
}

function press(event: PointerEvent): void {
  if (!event.isPrimary || event.button !== 0) return;
  end(still);
  // A slider follows its finger by itself.
  if (event.target instanceof Element && event.target.matches("input[type=range]")) return;
  const path = event.composedPath().filter((each) => each instanceof Element);
  const first: Recogniser[] = [];
  const others: (Recogniser | Element)[] = [];
  for (const element of path) {
    for (const each of recognisers) {
      if (each.element !== element || each.accepts?.(event) === false) continue;
      const { goesFirst } = each;
      if (typeof goesFirst === "function" ? goesFirst() : goesFirst) first.unshift(each);
      else others.push(each);
    }
    others.push(element);
  }
  const [target] = path;
  const start = sampleOf(event);
  finger = {
    pointer: event.pointerId,
    target,
    asked: [...first, ...others],
    samples: [start],
    last: start,
  };
  // A touched view that leaves the page takes its touch events along.
  target?.addEventListener("touchmove", keepTouch, { passive: false });
  const flung = fling && event.timeStamp - fling.time < flingPause ? fling.list : undefined;
  isTap = !path.some((element) => element === flung);
  fling = undefined;
  hasMoved = false;
}

function move(event: PointerEvent): void {
  if (event.pointerId !== finger?.pointer) return;
  // The button may have been released outside the window.
  if (event.buttons === 0) {
    end(still);
    return;
  }
  // A busy page gets a whole swipe as one move. Only secure addresses tell the points in between.
  finger.samples.push(...(event.getCoalescedEvents?.() ?? [event]).map(sampleOf));
  if (!finger.dragged) decide(finger, event);
  if (!finger?.dragged) return;
  const { dragged, last } = finger;
  finger.last = sampleOf(event);
  dragged.onUpdate({ x: event.clientX - last.x, y: event.clientY - last.y });
}

function decide(moved: Finger, event: PointerEvent): void {
  const { last: start } = moved;
  const x = event.clientX - start.x;
  const y = event.clientY - start.y;
  const way = Math.max(Math.abs(x), Math.abs(y));
  if (way < slop) return;
  const axis = Math.abs(x) > Math.abs(y) ? "x" : "y";
  const direction = (axis === "x" ? x : y) > 0 ? 1 : -1;
  const taker = moved.asked.find((each) => {
    if (each instanceof Element) return scrolls(each, axis, direction);
    const isAlong = each.axis === axis || each.axis === "both";
    return recognisers.has(each) && isAlong && (each.takes?.(direction) ?? true);
  });
  hasMoved = taker !== undefined;
  if (taker instanceof Element) {
    end(still);
    return;
  }
  if (!taker) {
    moved.dragged = nothing;
    return;
  }
  isTap = false;
  moved.dragged = taker;
  // What lies beyond belongs to the first update.
  moved.last = { x: start.x + (x * slop) / way, y: start.y + (y * slop) / way };
  taker.element.setPointerCapture(event.pointerId);
  taker.onStart?.();
}

/** Whether a finger that pulls in this direction makes the browser scroll the element. */
function scrolls(element: Element, axis: Axis, direction: 1 | -1): boolean {
  const style = getComputedStyle(element);
  const isWide = axis === "x";
  if (!/auto|scroll/.test(isWide ? style.overflowX : style.overflowY)) return false;
  if (!/auto|manipulation/.test(style.touchAction) && !style.touchAction.includes(`pan-${axis}`)) {
    return false;
  }
  const room = isWide
    ? element.scrollWidth - element.clientWidth
    : element.scrollHeight - element.clientHeight;
  let offset = isWide ? element.scrollLeft : element.scrollTop;
  // Such a list counts from its end.
  if (!isWide && style.flexDirection === "column-reverse") offset += room;
  // Offsets are rounded.
  return direction === 1 ? offset >= 1 : offset <= room - 1;
}

function release(event: PointerEvent): void {
  if (event.pointerId !== finger?.pointer) return;
  end(event.type === "pointerup" ? velocityOf(finger.samples, event.timeStamp) : still);
}

function end(velocity: Point): void {
  const dragged = finger?.dragged;
  finger?.target?.removeEventListener("touchmove", keepTouch);
  finger = undefined;
  dragged?.onEnd(velocity);
}

/** Keeps the browser from scrolling. Without this Chromium also swallows the first tap after a flick. */
function keepTouch(event: Event): void {
  if (finger?.dragged && event.cancelable) event.preventDefault();
}

/** A mouse would carry it away in place of moving what it lies on. */
function keepPicture(event: DragEvent): void {
  if (event.target instanceof HTMLImageElement) event.preventDefault();
}

function beginFling(): void {
  // A busy page hears late of the release.
  if (hasMoved) fling = { time: performance.now() };
}

/** What moves later was scrolled by the page itself. */
function followFling({ target, timeStamp }: Event): void {
  if (fling && timeStamp - fling.time < flingPause) fling = { list: target, time: timeStamp };
}

function dropClick(event: MouseEvent): void {
  // Keys and code click too.
  if (isTap || event.detail === 0) return;
  event.stopPropagation();
  event.preventDefault();
}

function sampleOf(event: PointerEvent): Sample {
  return { time: event.timeStamp, x: event.clientX, y: event.clientY };
}

/** The slope of a straight line through the last samples. */
function velocityOf(samples: readonly Sample[], now: number): Point {
  const young = samples.filter(({ time }) => now - time <= velocityWindow).length;
  // A busy phone may report a single one; the one before it says where that came from.
  const recent = young === 0 ? [] : samples.slice(-Math.max(young, 2));
  const sum = (of: (sample: Sample) => number) =>
    recent.reduce((total, sample) => total + of(sample), 0);
  const middle = sum(({ time }) => time) / recent.length;
  const variance = sum(({ time }) => (time - middle) ** 2);
  if (!variance) return still;
  const slope = (axis: Axis) =>
    (sum((sample) => (sample.time - middle) * sample[axis]) / variance) * 1000;
  return { x: slope("x"), y: slope("y") };
}
