import { LogFilter } from "@/packages/zr_monitor/log_filter";
import { initMonitor, reportUncaughtError } from "@/packages/zr_monitor/monitor";
import { textOf } from "@/toolkit/text_of";

interface RunOptions {
  /** Takes out of an error's text what must not leave the phone. */
  maskSecrets: (text: string) => string;
}

/** Runs the app. Every error that nothing catches is reported, a burst of the same error once. */
export function runMonitoredApp(start: () => unknown, { maskSecrets }: RunOptions): void {
  const filter = new LogFilter();
  const report = (error: unknown) => {
    const text = maskSecrets(errorText(error));
    if (filter.isRepeat(text)) return;
    // To report this failure too would go on for ever.
    reportUncaughtError(text).catch(() => {});
  };
  addEventListener("error", ({ error, message }) => {
    // The browser only says that it tells of some sizes a frame later.
    if (!message.startsWith("ResizeObserver loop")) report(error ?? message);
  });
  addEventListener("unhandledrejection", ({ reason }) => report(reason));
  initMonitor();
  start();
}

/** The error and below it the stack, which repeats the error in some browser engines. */
function errorText(error: unknown): string {
  const text = textOf(error);
  const stack = (error instanceof Error && error.stack) || "";
  return stack.startsWith(text) ? stack : `${text}\n${stack}`;
}
