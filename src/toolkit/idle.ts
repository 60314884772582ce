/** Calls `run` when the app has nothing else to do. */
export function whenIdle(run: () => void): void {
  // Some web views have no such moment.
  if (window.requestIdleCallback) window.requestIdleCallback(run);
  else setTimeout(run, 200);
}
