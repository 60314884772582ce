/** A map of limited size. What was added or read longest ago goes first. */
export class SimpleLruMap<K, V> {
  // A map iterates in the order of insertion, so the first entry is the least recently used.
  private readonly entries = new Map<K, V>();
  private readonly doBeforeRemoved: ((value: V) => void) | undefined;

  constructor(
    private readonly maxSize: number,
    options: { doBeforeRemoved?: (value: V) => void } = {},
  ) {
    this.doBeforeRemoved = options.doBeforeRemoved;
  }

  get length(): number {
    return this.entries.size;
  }

  get keys(): K[] {
    return [...this.entries.keys()];
  }

  get values(): V[] {
    return [...this.entries.values()];
  }

  containsKey(key: K): boolean {
    return this.entries.has(key);
  }

  add(key: K, value: V): void {
    if (!this.entries.delete(key) && this.entries.size >= this.maxSize) this.removeOldest();
    this.entries.set(key, value);
  }

  get(key: K): V | undefined {
    const value = this.entries.get(key);
    if (this.entries.delete(key)) this.entries.set(key, value as V);
    return value;
  }

  remove(key: K): void {
    const value = this.entries.get(key);
    if (this.entries.delete(key)) this.doBeforeRemoved?.(value as V);
  }

  private removeOldest(): void {
    for (const key of this.entries.keys()) {
      this.remove(key);
      return;
    }
  }
}
