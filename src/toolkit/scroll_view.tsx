import { createRef, type ReactNode } from "react";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { State } from "@/toolkit/state";

interface ScrollViewProps extends Omit<BoxStyle, "clip"> {
  /** Begins at its end, as a chat does, and keeps its place from there. */
  fromEnd?: boolean;
  onScroll?: ((offset: number) => void) | undefined;
  /** Called when the far edge of the content comes into view, once for each length of the content. */
  onReachEnd?: (() => void) | undefined;
  children?: ReactNode;
}

/** Tells who flings the list by code that it jumps. */
export const jumpEvent = "jump";

/** Before a jump, after which a fling would go on: it lives as long as the box of its list. */
export function endFling(list: HTMLElement): void {
  list.style.display = "none";
  void list.offsetHeight;
  list.style.display = "";
  list.dispatchEvent(new Event(jumpEvent));
}

/**
 * Scrolls its content up and down. Its `ViewKey` reads and sets the offset, which counts from the
 * edge where the list begins.
 */
export class ScrollView extends State<ScrollViewProps> {
  private readonly element = createRef<HTMLDivElement>();
  private readonly content = createRef<HTMLDivElement>();
  private endedAt: number | undefined;
  private resizes: ResizeObserver | undefined;

  get offset(): number {
    return Math.abs(this.element.current?.scrollTop ?? 0);
  }

  get maxOffset(): number {
    const { scrollHeight = 0, clientHeight = 0 } = this.element.current ?? {};
    return scrollHeight - clientHeight;
  }

  jumpTo(offset: number): void {
    const element = this.element.current;
    if (!element) return;
    endFling(element);
    element.scrollTop = this.props.fromEnd ? -offset : offset;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.resizes = new ResizeObserver(() => this.checkEnd());
    for (const { current } of [this.element, this.content]) {
      if (current) this.resizes.observe(current);
    }
  }

  protected override dispose(): void {
    this.resizes?.disconnect();
  }

  private checkEnd(): void {
    const { maxOffset } = this;
    // Offsets are rounded.
    if (this.offset < maxOffset - 1) this.endedAt = undefined;
    else if (this.endedAt !== maxOffset) {
      this.endedAt = maxOffset;
      this.props.onReachEnd?.();
    }
  }

  private readonly scroll = (): void => {
    this.props.onScroll?.(this.offset);
    this.checkEnd();
  };

  protected build(): ReactNode {
    return (
      <div
        ref={this.element}
        className={this.props.fromEnd ? "scroll-view from-end" : "scroll-view"}
        style={boxStyle(this.props)}
        onScroll={this.scroll}
      >
        <div ref={this.content}>{this.props.children}</div>
      </div>
    );
  }
}
