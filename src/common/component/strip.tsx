import { createRef, type ReactNode } from "react";
import { AnimationController, type Curve } from "@/toolkit/animation";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { State } from "@/toolkit/state";

interface StripProps extends BoxStyle {
  /** Told of every move by finger. */
  onScroll?: (offset: number) => void;
  role?: "tablist";
  children: ReactNode;
}

/** A row that scrolls sideways. */
export class Strip extends State<StripProps> {
  private readonly element = createRef<HTMLDivElement>();
  private motion!: AnimationController;
  /** Where `animateTo` has put the row: the browser tells of it later. */
  private placed: number | undefined;

  protected override initState(): void {
    this.motion = this.own(new AnimationController({ upperBound: Infinity }));
    this.motion.addListener(() => {
      const { current } = this.element;
      if (!current) return;
      current.scrollLeft = this.motion.value;
      this.placed = current.scrollLeft;
    });
  }

  /** Scrolls there, or as far as the row goes. */
  animateTo(offset: number, { duration = 200, curve }: { duration?: number; curve?: Curve } = {}) {
    const { current } = this.element;
    if (!current) return;
    const end = current.scrollWidth - current.clientWidth;
    this.motion.value = current.scrollLeft;
    void this.motion.animateTo(Math.min(offset, end), { duration, ...(curve && { curve }) });
  }

  private readonly scroll = (): void => {
    const offset = this.element.current?.scrollLeft;
    if (offset === undefined || offset === this.placed) return;
    this.placed = undefined;
    this.props.onScroll?.(offset);
  };

  protected build(): ReactNode {
    const { children, role, ...style } = this.props;
    return (
      <div
        ref={this.element}
        role={role}
        className="row"
        style={{ ...boxStyle(style), overflow: "auto hidden" }}
        onScroll={this.scroll}
        onPointerDown={() => this.motion.stop()}
      >
        {children}
      </div>
    );
  }
}
