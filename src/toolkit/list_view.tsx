import { type Key, type ReactNode, useCallback } from "react";
import { afterFrame } from "@/toolkit/frame";
import { Part } from "@/toolkit/part";
import { RowExtents } from "@/toolkit/row_extents";
import { endFling } from "@/toolkit/scroll_view";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

interface ListRowsProps<T> {
  items: readonly T[];
  /** Names a row, which keeps its state and its place when others come in. */
  keyOf: (item: T, index: number) => Key;
  /**
   * Called for the rows near the view. A row is built again only when its item or this function is
   * another one, or when a live value that it has read changes.
   */
  itemBuilder: (item: T) => ReactNode;
  /** The height of every row. Without it rows are as high as their content. */
  itemExtent?: number | undefined;
}

/** How far beyond the view rows are built, in pixels. */
const fullMargin = 2000;
/** A page that opens has come in by then. */
const openingTime = 400;
/** Rows come and go by so many pixels at a time: one by one, each would cost a build. */
const stride = 500;
const usualExtent = 80;

/**
 * Rows anywhere within a `ScrollView`, built only as they come near. What changes before the first
 * row in view does not move it; a list at its very start stays there.
 */
export class ListRows<T = any> extends State<ListRowsProps<T>> {
  private element: HTMLElement | undefined;
  private scroller: HTMLElement | undefined;
  // All places are counted from the edge where the scroller begins, and rows in this order.
  private fromEnd = false;
  private entries: { key: Key; item: T }[] = [];
  private extents = new RowExtents([], new Map(), 0);
  private readonly measured = new Map<Key, number>();
  private readonly rows = new Map<Element, Key>();
  private readonly resizes = new ResizeObserver((entries) => this.resized(entries));
  private built = { first: 0, end: 0 };
  /** Grows step by step: a page opens quickly when it builds only what is in view. */
  private margin = 0;
  /** Where the first row begins in the scroller. */
  private place = 0;
  private viewExtent = 0;
  /** How far the scroller has yet to move, so that the rows in view stay where they are. */
  private shift = 0;
  private wanted: Key | undefined;

  /** Brings a row to the edge where the list begins, or as near to it as the list can scroll. */
  showRow(key: Key): void {
    if (!this.scroller) return;
    endFling(this.scroller);
    this.setState(() => (this.wanted = key));
  }

  protected override didUpdateWidget(): void {
    this.takeItems();
  }

  private takeItems(): void {
    const { items, keyOf } = this.props;
    this.entries = items.map((item, index) => ({ key: keyOf(item, index), item }));
    if (this.fromEnd) this.entries.reverse();
    this.layOut(this.entries.map(({ key }) => key));
  }

  private readonly attach = (element: HTMLDivElement) => {
    const scroller = element.closest<HTMLElement>(".scroll-view");
    if (!scroller) return;
    this.element = element;
    this.scroller = scroller;
    this.fromEnd = scroller.classList.contains("from-end");
    this.takeItems();
    const moves = new ResizeObserver(() => afterFrame(this.arrange));
    for (const each of [scroller, ...scroller.children]) moves.observe(each);
    scroller.addEventListener("scroll", this.widen, { passive: true });
    this.own(
      Timer.periodic(openingTime, (timer) => {
        this.widen();
        if (this.margin === fullMargin) timer.cancel();
      }),
    );
    this.arrange();
    return () => {
      moves.disconnect();
      this.resizes.disconnect();
      scroller.removeEventListener("scroll", this.widen);
    };
  };

  private get offset(): number {
    return Math.abs(this.scroller?.scrollTop ?? 0);
  }

  /** Where the view is to begin, seen from the first row. */
  private get start(): number {
    const wanted = this.wanted === undefined ? undefined : this.extents.offsetOf(this.wanted);
    return wanted ?? this.offset + this.shift - this.place;
  }

  /** The rows near the view. */
  private get range(): { first: number; end: number } {
    const { extents, viewExtent, margin } = this;
    const from = Math.floor(this.start / stride) * stride - margin;
    const to = from + stride + viewExtent + 2 * margin;
    if (viewExtent === 0 || to <= 0) return { first: 0, end: 0 };
    return {
      first: extents.indexAt(from),
      end: Math.min(extents.indexAt(to) + 1, extents.keys.length),
    };
  }

  /** Works out where the rows stand, and how far the scroller has to go along with those in view. */
  private layOut(keys: readonly Key[]): void {
    const { start, extents: old } = this;
    const extents = new RowExtents(keys, this.measured, this.props.itemExtent ?? usualExtent);
    this.extents = extents;
    // At its very start a list stays there.
    if (start < 1) return;
    const ways: number[] = [];
    for (let index = old.indexAt(start); index < this.built.end && ways.length < 2; index++) {
      const offset = extents.offsetOf(old.keys[index]);
      if (offset !== undefined) ways.push(offset - old.offsetAt(index));
    }
    // Without any the whole list lies before the view.
    const [first = extents.total - old.total, second = first] = ways;
    // The first one may have gone elsewhere by itself, as a conversation with news does.
    this.shift += Math.abs(second) < Math.abs(first) ? second : first;
  }

  /** Takes note of heights, and answers whether one is new. */
  private measure(rows: readonly Element[]): boolean {
    let isNew = false;
    for (const row of rows) {
      const key = this.rows.get(row);
      // The rectangle would be that of a dialog which is still growing.
      const height = Number.parseFloat(getComputedStyle(row).height) || 0;
      if (key === undefined || height === this.measured.get(key)) continue;
      this.measured.set(key, height);
      isNew = true;
    }
    if (isNew) this.layOut(this.extents.keys);
    return isNew;
  }

  /** A picture has come, or a row has been unfolded. */
  private resized(entries: readonly ResizeObserverEntry[]): void {
    if (!this.measure(entries.map(({ target }) => target))) return;
    this.moveTo(this.start + this.place);
    // Not at once: an observer must not change sizes around what it observes.
    afterFrame(this.arrange);
  }

  private moveTo(offset: number): void {
    this.shift = 0;
    if (!this.scroller || Math.abs(offset - this.offset) < 0.1) return;
    this.scroller.scrollTop = this.fromEnd ? -offset : offset;
  }

  /** Puts the rows that have been built where they belong. */
  private readonly arrange = (): void => {
    const { element, scroller, fromEnd, built } = this;
    if (!element || !scroller) return;
    const [inner, outer] = [element.getBoundingClientRect(), scroller.getBoundingClientRect()];
    this.place = this.offset + (fromEnd ? outer.bottom - inner.bottom : inner.top - outer.top);
    this.viewExtent = scroller.clientHeight;
    this.measure([...this.rows].flatMap(([row, key]) => (this.measured.has(key) ? [] : row)));

    const { extents } = this;
    const offset = this.start + this.place;
    const before = `${extents.offsetAt(built.first)}px`;
    if (fromEnd) {
      element.style.paddingBottom = before;
      const resize = () => (element.style.height = `${this.extents.total}px`);
      // Between two frames another height would throw a fling off its way.
      if (offset > scroller.scrollHeight - this.viewExtent) resize();
      else afterFrame(resize);
    } else {
      element.style.paddingTop = before;
      // Not a padding: while rows go the list would be too short for its offset.
      element.style.minHeight = `${extents.total}px`;
    }
    this.moveTo(offset);
    if (!this.follow()) this.wanted = undefined;
  };

  private readonly widen = (): void => {
    this.margin = Math.min(this.margin + stride, fullMargin);
    this.follow();
  };

  /** Answers whether other rows have to be built now. */
  private follow(): boolean {
    const { first, end } = this.range;
    const isNew = first !== this.built.first || end !== this.built.end;
    if (isNew) this.setState();
    return isNew;
  }

  override componentDidUpdate(): void {
    this.arrange();
  }

  private readonly watch = (row: Element, key: Key) => {
    this.rows.set(row, key);
    this.resizes.observe(row);
    return () => {
      this.rows.delete(row);
      this.resizes.unobserve(row);
    };
  };

  protected build(): ReactNode {
    const { itemBuilder, itemExtent } = this.props;
    const { first, end } = (this.built = this.range);
    const watch = itemExtent === undefined ? this.watch : undefined;
    const rows = this.entries
      .slice(first, end)
      .map(({ key, item }) => (
        <Row key={key} name={key} {...{ item, itemBuilder, itemExtent, watch }} />
      ));
    return (
      <div ref={this.attach} className="list-rows">
        {this.fromEnd ? rows.reverse() : rows}
      </div>
    );
  }
}

interface RowProps<T> extends Pick<ListRowsProps<T>, "itemBuilder" | "itemExtent"> {
  item: T;
  name: Key;
  watch: ((row: Element, name: Key) => () => void) | undefined;
}

function Row<T>({ item, name, itemBuilder, itemExtent, watch }: RowProps<T>) {
  const build = useCallback(() => itemBuilder(item), [item, itemBuilder]);
  const attach = useCallback((row: HTMLDivElement) => watch?.(row, name), [watch, name]);
  return (
    <div ref={attach} className="list-row" style={{ height: itemExtent }}>
      <Part build={build} />
    </div>
  );
}
