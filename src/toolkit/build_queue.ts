import { flushSync } from "react-dom";
import { guarded } from "@/toolkit/guarded";

interface Buildable {
  /** Builds the view again, if it is still there. */
  buildNow(): void;
}

interface Disposable {
  finish(): void;
}

// How many views are being built right now: one can stand in the middle of another's build.
let building = 0;
let scheduled = false;
const toBuild = new Set<Buildable>();
let toDispose: Disposable[] = [];
let afterBuilds: (() => void)[] = [];
/** Changes that bring about changes come to an end long before. */
const mostRounds = 100;

export function whileBuilding<T>(build: () => T): T {
  building++;
  try {
    return build();
  } finally {
    building--;
  }
}

/** Changes of one moment become one build, right after the code that made them. */
export function requestBuild(view: Buildable): void {
  toBuild.add(view);
  schedule();
}

/** Ends a view that has left the page, after all views that stood in it. */
export function requestDisposal(view: Disposable): void {
  toDispose.push(view);
  schedule();
}

/** Runs `call` at once, or when the views that are being built are done. */
export function afterBuild(call: () => void): void {
  if (building === 0) {
    call();
    return;
  }
  afterBuilds.push(call);
  schedule();
}

/** Brings the page up to date. */
export function flushBuilds(): void {
  scheduled = false;
  for (let round = 1; toBuild.size + toDispose.length + afterBuilds.length > 0; round++) {
    if (round > mostRounds) endEndlessBuilds();
    const calls = afterBuilds;
    const views = [...toBuild];
    afterBuilds = [];
    toBuild.clear();
    flushSync(() => {
      calls.forEach(guarded);
      for (const view of views) view.buildNow();
    });
    // React reports views from the outside in.
    const disposed = toDispose.reverse();
    toDispose = [];
    for (const view of disposed) view.finish();
  }
}

function endEndlessBuilds(): void {
  const names = [...toBuild].map((view) => view.constructor.name);
  toBuild.clear();
  reportError(new Error(`Every build changes the view again: ${names.join(", ")}`));
}

function schedule(): void {
  if (scheduled) return;
  scheduled = true;
  queueMicrotask(flushBuilds);
}
