import { cdp } from "vitest/browser";

type Point = readonly [x: number, y: number];

interface DragOptions {
  /** Milliseconds for the whole way. */
  duration?: number;
  /** How long the finger rests at the start. */
  press?: number;
  /** How long the finger rests at the end. */
  rest?: number;
  /** Leaves the finger on the screen. */
  hold?: boolean;
}

export const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** Moves a finger over the screen, as the phone itself reports it. */
export async function drag(from: Point, to: Point, options: DragOptions = {}): Promise<void> {
  const { duration = 150, press = 0, rest = 0, hold = false } = options;
  await send("touchStart", from);
  await sleep(press);
  const start = performance.now();
  for (let progress = 0; progress < 1;) {
    await sleep(8);
    progress = Math.min((performance.now() - start) / duration, 1);
    const [x, y] = from;
    await send("touchMove", [x + (to[0] - x) * progress, y + (to[1] - y) * progress]);
  }
  await sleep(rest);
  if (!hold) await lift();
}

export async function tapAt(point: Point): Promise<void> {
  await send("touchStart", point);
  await lift();
}

export function lift(): Promise<void> {
  return send("touchEnd");
}

async function send(type: string, point?: Point): Promise<void> {
  const frame = window.frameElement?.getBoundingClientRect();
  const touchPoints = point
    ? [{ x: point[0] + (frame?.left ?? 0), y: point[1] + (frame?.top ?? 0) }]
    : [];
  await session().send("Input.dispatchTouchEvent", { type, touchPoints });
}

// The provider that runs the tests has the protocol's methods; Vitest itself knows none.
interface Session {
  send(method: string, params: object): Promise<unknown>;
}

const session = () => cdp() as unknown as Session;
