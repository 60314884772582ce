import type { ReactNode } from "react";
import { onTestFinished } from "vitest";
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

/** Until the next frame has been built and laid out. */
export function nextFrame(): Promise<void> {
  return new Promise(afterFrame);
}
