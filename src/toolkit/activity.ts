/** Whether the animations of a part of the page run: they rest while it is covered or hidden. */
export class Activity {
  private own = true;
  private readonly listeners = new Set<() => void>();

  constructor(private readonly parent?: Activity) {}

  get isRunning(): boolean {
    return this.own && (this.parent?.isRunning ?? true);
  }

  setRunning(running: boolean): void {
    if (running === this.own) return;
    this.own = running;
    for (const listener of [...this.listeners]) listener();
  }

  /** Calls `listener` when the answer may have changed, until the returned function is called. */
  listen(listener: () => void): () => void {
    this.listeners.add(listener);
    const stopParent = this.parent?.listen(listener);
    return () => {
      this.listeners.delete(listener);
      stopParent?.();
    };
  }
}
