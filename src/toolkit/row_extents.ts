import type { Key } from "react";

/** Where the rows of a list stand, counted from the edge where the list begins. */
export class RowExtents {
  private readonly offsets = [0];
  readonly total: number;

  /** A row that has not been measured counts as `usual`. */
  constructor(
    readonly keys: readonly Key[],
    measured: ReadonlyMap<Key, number>,
    usual: number,
  ) {
    let offset = 0;
    for (const key of keys) this.offsets.push((offset += measured.get(key) ?? usual));
    this.total = offset;
  }

  /** Where a row begins; behind all rows, where the last one ends. */
  offsetAt(index: number): number {
    return this.offsets[index] ?? this.total;
  }

  offsetOf(key: Key | undefined): number | undefined {
    const index = key === undefined ? -1 : this.keys.indexOf(key);
    return index < 0 ? undefined : this.offsetAt(index);
  }

  /** The row at an offset: the first one before all rows, their number behind them. */
  indexAt(offset: number): number {
    let low = 0;
    let high = this.keys.length;
    while (low < high) {
      const middle = Math.floor((low + high) / 2);
      if (this.offsetAt(middle + 1) <= offset) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
