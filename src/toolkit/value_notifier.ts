/** A value that tells its listeners at once when another one takes its place. */
export class ValueNotifier<T> {
  // Each registration is an entry of its own, since one listener may be registered twice.
  private readonly entries = new Set<{ listener: () => void }>();

  constructor(private current: T) {}

  get value(): T {
    return this.current;
  }

  set value(value: T) {
    if (value === this.current) return;
    this.current = value;
    this.notifyListeners();
  }

  addListener(listener: () => void): void {
    this.entries.add({ listener });
  }

  removeListener(listener: () => void): void {
    for (const entry of this.entries) {
      if (entry.listener !== listener) continue;
      this.entries.delete(entry);
      return;
    }
  }

  notifyListeners(): void {
    for (const entry of Array.from(this.entries)) {
      if (this.entries.has(entry)) entry.listener();
    }
  }

  dispose(): void {
    this.entries.clear();
  }
}
