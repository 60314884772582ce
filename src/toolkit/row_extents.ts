/** How high the rows of a list are, as measured; what was not measured counts as `usual`. */
export class RowExtents {
  private readonly measured: number[] = [];
  /** Where each row begins, as far as that has been worked out. */
  private readonly offsets = [0];

  constructor(readonly usual: number) {}

  set(index: number, extent: number): void {
    if (this.measured[index] === extent) return;
    this.measured[index] = extent;
    this.offsets.length = Math.min(this.offsets.length, index + 1);
  }

  offsetOf(index: number): number {
    const { offsets, measured, usual } = this;
    let offset = offsets.at(-1) ?? 0;
    while (offsets.length <= index) {
      offset += measured[offsets.length - 1] ?? usual;
      offsets.push(offset);
    }
    return offsets[index] ?? 0;
  }

  /** The row at an offset: the first one above all rows, `count` below them. */
  indexAt(offset: number, count: number): number {
    let low = 0;
    let high = count;
    while (low < high) {
      const middle = Math.floor((low + high) / 2);
      if (this.offsetOf(middle + 1) <= offset) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
