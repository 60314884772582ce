import { isValidElement, type ReactNode } from "react";
import { afterFrame } from "@/toolkit/frame";
import { RowExtents } from "@/toolkit/row_extents";
import { State } from "@/toolkit/state";

interface ListRowsProps {
  count: number;
  /** Called for the rows near the view. A row keeps its state by the key of its view. */
  itemBuilder: (index: number) => ReactNode;
  /** The height of every row. Without it rows are as high as their content. */
  itemExtent?: number | undefined;
}

/** How far beyond the view rows are built, in pixels. */
const margin = 1500;
const usualExtent = 80;

/** Rows anywhere within a `ScrollView`, built only as they come near. */
export class ListRows extends State<ListRowsProps> {
  private extents!: RowExtents;
  /** The part of the rows to build: where it begins and ends, seen from the first row. */
  private part = { top: 0, bottom: 0 };
  private rows = new Map<number, ReactNode>();
  private readonly indexes = new Map<Element, number>();
  private readonly resizes = new ResizeObserver((entries) => this.measure(entries));
  private element: HTMLElement | undefined;
  private scroller: HTMLElement | undefined;

  protected override initState(): void {
    this.extents = new RowExtents(this.props.itemExtent ?? usualExtent);
  }

  protected override didUpdateWidget(old: ListRowsProps): void {
    this.rows.clear();
    if (old.itemExtent !== this.props.itemExtent) this.initState();
  }

  protected override didChangeDependencies(): void {
    this.rows.clear();
  }

  private readonly attach = (element: HTMLDivElement | null) => {
    const scroller = element?.closest<HTMLElement>(".scroll-view");
    if (!element || !scroller) return;
    this.element = element;
    this.scroller = scroller;
    const moves = new ResizeObserver(() => afterFrame(this.follow));
    for (const each of [scroller, ...scroller.children]) moves.observe(each);
    scroller.addEventListener("scroll", this.follow, { passive: true });
    this.follow();
    return () => {
      moves.disconnect();
      this.resizes.disconnect();
      scroller.removeEventListener("scroll", this.follow);
    };
  };

  /** How far the first row lies above the top edge of the view. */
  private get hiddenAbove(): number {
    if (!this.element || !this.scroller) return 0;
    return this.scroller.getBoundingClientRect().top - this.element.getBoundingClientRect().top;
  }

  private readonly follow = (): void => {
    const { hiddenAbove, scroller } = this;
    if (!scroller) return;
    const before = this.range;
    this.part = {
      top: hiddenAbove - margin,
      bottom: hiddenAbove + scroller.clientHeight + margin,
    };
    const { first, end } = this.range;
    if (first !== before.first || end !== before.end) this.setState();
  };

  private get range(): { first: number; end: number } {
    const { count } = this.props;
    const { top, bottom } = this.part;
    if (bottom <= 0) return { first: 0, end: 0 };
    const first = this.extents.indexAt(top, count);
    return { first, end: Math.min(this.extents.indexAt(bottom, count) + 1, count) };
  }

  /** Rows that turn out higher or lower above the view do not move what the learner sees. */
  private measure(entries: ResizeObserverEntry[]): void {
    const { extents, scroller } = this;
    const seen = extents.indexAt(this.hiddenAbove, this.props.count);
    const before = extents.offsetOf(seen);
    for (const { target, borderBoxSize } of entries) {
      const index = this.indexes.get(target);
      const [size] = borderBoxSize;
      if (index !== undefined && size) extents.set(index, size.blockSize);
    }
    const shift = extents.offsetOf(seen) - before;
    if (shift !== 0 && scroller) scroller.scrollTop += shift;
  }

  private buildRow(index: number): ReactNode {
    const { itemBuilder, itemExtent } = this.props;
    const view = itemBuilder(index);
    const key = (isValidElement(view) && view.key) || index;
    if (itemExtent !== undefined) {
      return (
        <div key={key} className="list-row" style={{ height: itemExtent }}>
          {view}
        </div>
      );
    }
    const observe = (element: HTMLDivElement) => {
      this.indexes.set(element, index);
      this.resizes.observe(element);
      return () => {
        this.indexes.delete(element);
        this.resizes.unobserve(element);
      };
    };
    return (
      <div key={key} ref={observe} className="list-row">
        {view}
      </div>
    );
  }

  protected build(): ReactNode {
    const { first, end } = this.range;
    const { extents, rows } = this;
    this.rows = new Map();
    for (let index = first; index < end; index++) {
      this.rows.set(index, rows.get(index) ?? this.buildRow(index));
    }
    const paddingTop = extents.offsetOf(first);
    const paddingBottom = extents.offsetOf(this.props.count) - extents.offsetOf(end);
    return (
      <div ref={this.attach} style={{ paddingTop, paddingBottom }}>
        {[...this.rows.values()]}
      </div>
    );
  }
}
