import { createRef, type ReactNode } from "react";
import { AnimationController, type Curve } from "@/toolkit/animation";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { afterFrame } from "@/toolkit/frame";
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
  // Older browsers forget it only where nothing can be scrolled.
  list.style.overflow = "hidden";
  afterFrame(() => afterFrame(() => (list.style.overflow = "")));
  list.dispatchEvent(new Event(jumpEvent));
}

/**
 * Scrolls its content up and down. Its `ViewKey` reads and sets the offset, which counts from the
 * edge where the list begins.
 */
export class ScrollView extends State<ScrollViewProps> {
  private readonly element = createRef<HTMLDivElement>();
  private readonly content = createRef<HTMLDivElement>();
  private position!: AnimationController;
  private endedAt: number | undefined;
  private toldOffset = 0;
  private resizes: ResizeObserver | undefined;

  get offset(): number {
    return Math.abs(this.element.current?.scrollTop ?? 0);
  }

  get maxOffset(): number {
    const { scrollHeight = 0, clientHeight = 0 } = this.element.current ?? {};
    return scrollHeight - clientHeight;
  }

  jumpTo(offset: number): void {
    if (this.element.current) endFling(this.element.current);
    this.position.value = offset;
  }

  /** Shows only the end of a long way: the rows before it would be built to be gone at once. */
  glideTo(offset: number, options: { duration: number; curve?: Curve }): void {
    const end = Math.min(offset, this.maxOffset);
    const { clientHeight = 0 } = this.element.current ?? {};
    this.jumpTo(Math.min(Math.max(this.offset, end - clientHeight), end + clientHeight));
    void this.position.animateTo(end, options);
  }

  protected override initState(): void {
    this.position = this.own(new AnimationController({ upperBound: Infinity }));
    this.position.addListener(() => {
      const { value } = this.position;
      const { current } = this.element;
      if (!current) return;
      current.scrollTop = this.props.fromEnd ? -value : value;
      // Of a hidden list some browsers tell nothing.
      this.scroll();
    });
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
    const { offset } = this;
    if (offset !== this.toldOffset) this.props.onScroll?.(offset);
    this.toldOffset = offset;
    this.checkEnd();
  };

  protected build(): ReactNode {
    return (
      <div
        ref={this.element}
        className={this.props.fromEnd ? "scroll-view from-end" : "scroll-view"}
        style={boxStyle(this.props)}
        onScroll={this.scroll}
        onPointerDown={() => this.position.stop()}
      >
        <div ref={this.content}>{this.props.children}</div>
      </div>
    );
  }
}
