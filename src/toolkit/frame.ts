import { flushBuilds } from "@/toolkit/build_queue";
import { guarded } from "@/toolkit/guarded";

type FrameCallback = (time: number) => void;

const running = new Set<FrameCallback>();
let afterNext: (() => void)[] = [];
let scheduled = false;

/** Calls `callback` at every frame until the returned function is called. */
export function eachFrame(callback: FrameCallback): () => void {
  running.add(callback);
  schedule();
  return () => running.delete(callback);
}

/** Calls `callback` once at the end of the next frame, when its views are built and laid out. */
export function afterFrame(callback: () => void): void {
  afterNext.push(callback);
  schedule();
}

function schedule(): void {
  if (scheduled) return;
  scheduled = true;
  requestAnimationFrame(runFrame);
}

function runFrame(time: number): void {
  scheduled = false;
  for (const callback of [...running]) {
    if (running.has(callback)) guarded(() => callback(time));
  }
  // Views that an animation builds again are drawn in this very frame.
  flushBuilds();
  const callbacks = afterNext;
  afterNext = [];
  callbacks.forEach(guarded);
  if (running.size > 0 || afterNext.length > 0) schedule();
}
