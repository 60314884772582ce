import { cdp } from "vitest/browser";
import { wait } from "@/toolkit/timer";

type Point = readonly [x: number, y: number];

type Stay = number | (() => PromiseLike<unknown>);

interface DragOptions {
  /** Milliseconds for the whole way. */
  duration?: number;
  /** How long the finger rests at the start, or what it waits for. */
  press?: Stay;
  /** How long the finger rests at the end. */
  rest?: number;
  /** Leaves the finger on the screen. */
  hold?: boolean;
}

/** The browser's own frames, also where a test holds those of the app. */
const requestFrame = window.requestAnimationFrame.bind(window);

/** Milliseconds between two reports of a finger. */
const step = 16;

/** When the finger was reported last, by its own clock: that of a busy machine would slow it. */
let time = 0;

/** Moves a finger over the screen, as the phone itself reports it. */
export async function drag(from: Point, to: Point, options: DragOptions = {}): Promise<void> {
  const { duration = 150, press = 0, rest = 0, hold = false } = options;
  await touch(from);
  await stay(press);
  for (const point of way(from, to, duration)) await send("touchMove", point);
  await stay(rest);
  // The last move is reported with the next frame.
  if (hold) await new Promise((resolve) => requestFrame(() => setTimeout(resolve)));
  else await lift();
}

/** A quick swipe of which the page hears late and at once, since it is busy for `busy`. */
export async function swipeWhileBusy(from: Point, to: Point, busy = 100, press = 0): Promise<void> {
  await touch(from);
  await stay(press);
  const reports: Promise<void>[] = [];
  for (const point of way(from, to, 60)) reports.push(send("touchMove", point));
  reports.push(lift());
  // Now they are on their way.
  await wait(0);
  for (const end = performance.now() + busy; performance.now() < end;);
  await Promise.all(reports);
}

/** The points at which a finger is reported, each at its time. */
function* way(from: Point, to: Point, duration: number): Generator<Point> {
  const steps = Math.ceil(duration / step);
  for (let count = 1; count <= steps; count++) {
    const progress = count / steps;
    time += duration / steps;
    yield [from[0] + (to[0] - from[0]) * progress, from[1] + (to[1] - from[1]) * progress];
  }
}

export async function tapAt(point: Point): Promise<void> {
  await touch(point);
  await lift();
}

function touch(point: Point): Promise<void> {
  time = Math.max(time, performance.now());
  return send("touchStart", point);
}

async function stay(duration: Stay): Promise<void> {
  if (duration === 0) return;
  if (typeof duration === "number") {
    await wait(duration);
    time += duration;
  } else {
    await duration();
  }
  time = Math.max(time, performance.now());
}

export function lift(): Promise<void> {
  return send("touchEnd");
}

async function send(type: string, point?: Point): Promise<void> {
  const frame = window.frameElement?.getBoundingClientRect();
  const touchPoints = point
    ? [{ x: point[0] + (frame?.left ?? 0), y: point[1] + (frame?.top ?? 0) }]
    : [];
  const timestamp = (performance.timeOrigin + time) / 1000;
  await session().send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
}

// The provider that runs the tests has the protocol's methods; Vitest itself knows none.
interface Session {
  send(method: string, params: object): Promise<unknown>;
}

const session = () => cdp() as unknown as Session;
