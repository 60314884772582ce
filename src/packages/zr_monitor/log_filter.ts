const quietTime = 1000;

/** Finds the repeats in a burst of errors, which a quiet second ends. */
export class LogFilter {
  private readonly seen = new Set<string>();
  private lastCall = -Infinity;

  isRepeat(text: string): boolean {
    const now = performance.now();
    if (now - this.lastCall >= quietTime) this.seen.clear();
    this.lastCall = now;
    if (this.seen.has(text)) return true;
    this.seen.add(text);
    return false;
  }
}
