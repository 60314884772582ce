import type { ReactNode } from "react";
import { onTestFinished, vi } from "vitest";
import { type App, runApp } from "@/toolkit/app";
import { afterFrame } from "@/toolkit/frame";
import type { NavigatorObserver } from "@/toolkit/navigator";

export interface TestApp extends App {
  screen: HTMLElement;
  /** The errors that views threw. */
  errors: unknown[];
}

/** Shows `home` as an app of a phone's size until the test has ended. */
export async function showApp(
  home: ReactNode,
  observers: NavigatorObserver[] = [],
): Promise<TestApp> {
  const screen = document.createElement("div");
  screen.style.cssText = "position: relative; width: 390px; height: 844px; overflow: hidden";
  document.body.append(screen);
  const errors: unknown[] = [];
  const app = runApp({
    screen,
    home: () => home,
    observers,
    errorView: () => "failed",
    onViewError: (error) => errors.push(error),
  });
  onTestFinished(() => {
    app.close();
    screen.remove();
  });
  await nextFrame();
  return { ...app, screen, errors };
}

/**
 * Until the test ends, pauses pass a hundred times faster, but not those of `patience`: a busy machine
 * needs them for its answers.
 */
export function hurryPauses(patience: readonly number[]): void {
  const { setTimeout: ring } = window;
  const timers = vi.spyOn(window, "setTimeout");
  timers.mockImplementation((run, time = 0) =>
    ring(run, patience.includes(time) ? time : time / 100),
  );
  onTestFinished(() => timers.mockRestore());
}

/** Until the next frame has been built and laid out. */
export function nextFrame(): Promise<void> {
  return new Promise(afterFrame);
}

/** From now until the test ends, frames come only when the returned function lets time pass. */
export function holdFrames(): (duration: number) => Promise<void> {
  let time = performance.now();
  const waiting: FrameRequestCallback[] = [];
  const request = vi
    .spyOn(window, "requestAnimationFrame")
    .mockImplementation((callback) => waiting.push(callback));
  onTestFinished(() => {
    request.mockRestore();
    waiting.forEach((callback) => requestAnimationFrame(callback));
  });
  return async (duration) => {
    for (const end = time + duration; time < end;) {
      time += 16;
      for (const callback of waiting.splice(0)) callback(time);
      // What waits for the end of a motion goes on.
      await new Promise((resolve) => setTimeout(resolve));
    }
  };
}
