import { createRef, type ReactNode } from "react";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { eachFrame } from "@/toolkit/frame";
import { State } from "@/toolkit/state";

interface ScrollViewProps extends Omit<BoxStyle, "clip"> {
  onScroll?: ((offset: number) => void) | undefined;
  /** Called when the end of the content comes into view, once for each length of the content. */
  onReachEnd?: (() => void) | undefined;
  children?: ReactNode;
}

const framesToStop = 3;

/** Scrolls its content up and down. Its `ViewKey` reads and sets the offset. */
export class ScrollView extends State<ScrollViewProps> {
  private readonly element = createRef<HTMLDivElement>();
  private readonly content = createRef<HTMLDivElement>();
  private stopFreeze: (() => void) | undefined;
  private endedAt: number | undefined;
  private resizes: ResizeObserver | undefined;

  get offset(): number {
    return this.element.current?.scrollTop ?? 0;
  }

  get maxOffset(): number {
    const { scrollHeight = 0, clientHeight = 0 } = this.element.current ?? {};
    return scrollHeight - clientHeight;
  }

  /** Also ends a fling: it would go on from the new offset until it finds nothing to scroll. */
  jumpTo(offset: number): void {
    const element = this.element.current;
    if (!element) return;
    this.stopFreeze?.();
    element.style.overflowY = "hidden";
    element.scrollTop = offset;
    let frames = 0;
    this.stopFreeze = eachFrame(() => {
      element.scrollTop = offset;
      if (++frames < framesToStop) return;
      element.style.overflowY = "";
      this.stopFreeze?.();
    });
  }

  glideTo(offset: number): void {
    this.element.current?.scrollTo({ top: offset, behavior: "smooth" });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.resizes = new ResizeObserver(() => this.checkEnd());
    for (const { current } of [this.element, this.content]) {
      if (current) this.resizes.observe(current);
    }
  }

  protected override dispose(): void {
    this.stopFreeze?.();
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
        className="scroll-view"
        style={boxStyle(this.props)}
        onScroll={this.scroll}
      >
        <div ref={this.content}>{this.props.children}</div>
      </div>
    );
  }
}
