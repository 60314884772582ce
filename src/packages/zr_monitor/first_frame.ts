interface FirstFrame {
  /** In milliseconds since the page was asked for. */
  firstPaint: number;
  firstContent: number;
}

/** Calls `callback` at once when the first frame with content is already drawn, otherwise then. */
export function onFirstFrame(callback: (frame: FirstFrame) => void): void {
  const tell = (): boolean => {
    const firstContent = paintTime("first-contentful-paint");
    if (firstContent === undefined) return false;
    callback({ firstPaint: paintTime("first-paint") ?? firstContent, firstContent });
    return true;
  };
  if (tell()) return;
  const paints = new PerformanceObserver(() => {
    if (tell()) paints.disconnect();
  });
  paints.observe({ type: "paint" });
}

function paintTime(name: string): number | undefined {
  return performance.getEntriesByName(name, "paint")[0]?.startTime;
}
