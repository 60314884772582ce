import type { CSSProperties, KeyboardEvent, ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, type Curve, springMotion } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import { State } from "@/toolkit/state";

const pageSpring = { mass: 1, stiffness: 560, damping: 45 };
/** In pages per second: a faster release turns the page. */
const flickSpeed = 0.2;

interface PagerProps {
  /** Builds a page; `position` is the pager's place, counted in pages. */
  itemBuilder: (index: number, position: Animation) => ReactNode;
  /** Without it there is no end, in neither direction. */
  itemCount?: number | undefined;
  axis?: "x" | "y";
  initialPage?: number | undefined;
  /** The share of the pager's width that a page takes. */
  viewportFraction?: number;
  /** Keeps fingers from turning pages; code still can. */
  locked?: boolean;
  /** How many pages on each side stay built while they are out of sight. */
  keep?: number;
  /** Told of every page that comes to the middle. */
  onPageChanged?: ((index: number) => void) | undefined;
}

interface PageRange {
  first: number;
  last: number;
}

/** Pages side by side, or one below the other, turned by finger or by code. */
export class Pager extends State<PagerProps> {
  private position!: AnimationController;
  private shown!: PageRange;
  private middle = 0;
  /** Where the position comes to rest. */
  private target = 0;
  private drag: { start: number; target: number } | undefined;
  /** Built once, so that the pages in sight rest while others come and go. */
  private pages = new Map<number, ReactNode>();

  /** The place in pages; a fraction while the pager moves. */
  get page(): number {
    return this.position.value;
  }

  jumpToPage(index: number): void {
    this.drag = undefined;
    this.target = this.inRange(index);
    this.position.value = this.target;
  }

  /** The promise ends with the motion; never when a finger or another call cuts it short. */
  animateToPage(index: number, options: { duration: number; curve?: Curve }): Promise<void> {
    this.drag = undefined;
    this.target = this.inRange(index);
    return this.position.animateTo(this.target, options);
  }

  protected override initState(): void {
    this.target = this.inRange(this.props.initialPage ?? 0);
    this.middle = this.target;
    this.position = new AnimationController({
      value: this.target,
      lowerBound: -Infinity,
      upperBound: Infinity,
      owner: this,
    });
    this.shown = this.range();
    this.position.addListener(() => this.moved());
  }

  protected override didUpdateWidget(): void {
    this.pages.clear();
    if (this.target !== this.inRange(this.target)) this.jumpToPage(this.target);
    this.shown = this.range();
  }

  protected override dispose(): void {
    this.position.dispose();
  }

  private moved(): void {
    const shown = this.range();
    if (shown.first !== this.shown.first || shown.last !== this.shown.last) {
      this.setState(() => (this.shown = shown));
    }
    const middle = Math.round(this.page);
    if (middle === this.middle) return;
    this.middle = middle;
    this.props.onPageChanged?.(middle);
  }

  private inRange(page: number): number {
    const { itemCount } = this.props;
    return itemCount === undefined ? page : Math.max(0, Math.min(page, itemCount - 1));
  }

  /** The pages that are in sight. */
  private range(): PageRange {
    const { viewportFraction = 1 } = this.props;
    // A page that only touches the edge is not.
    const reach = (1 / viewportFraction + 1) / 2 - 0.001;
    return { first: Math.ceil(this.page - reach), last: Math.floor(this.page + reach) };
  }

  private readonly attach = (element: HTMLDivElement) => {
    const { axis = "x", viewportFraction = 1 } = this.props;
    const pageSize = () =>
      (axis === "x" ? element.clientWidth : element.clientHeight) * viewportFraction;
    return recogniseDrags(element, {
      axis,
      takes: () => !this.props.locked,
      onStart: () => {
        this.position.stop();
        this.drag = { start: this.page, target: this.target };
      },
      onUpdate: (delta) => {
        if (this.drag) this.position.value = this.inRange(this.page - delta / pageSize());
      },
      onEnd: (velocity) => this.settle(-velocity / pageSize()),
    });
  };

  private settle(velocity: number): void {
    if (!this.drag) return;
    const { start, target } = this.drag;
    this.drag = undefined;
    // The next of several quick swipes goes on from the page that the last one was bound for.
    const aim = target + this.page - start;
    let next = Math.round(this.page);
    if (velocity > flickSpeed) next = Math.floor(aim + 1);
    if (velocity < -flickSpeed) next = Math.ceil(aim - 1);
    this.springTo(next, velocity);
  }

  private springTo(page: number, velocity: number): void {
    this.target = this.inRange(page);
    const motion = springMotion({ ...pageSpring, from: this.page, to: this.target, velocity });
    void this.position.animateWith((elapsed) => {
      const { value, done } = motion(elapsed);
      return { value: this.inRange(value), done };
    }, this.target);
  }

  private readonly pressKey = (event: KeyboardEvent) => {
    const [back, on] =
      this.props.axis === "y" ? ["ArrowUp", "ArrowDown"] : ["ArrowLeft", "ArrowRight"];
    const isMine = event.target === event.currentTarget && !this.props.locked;
    if (!isMine || (event.key !== back && event.key !== on)) return;
    event.preventDefault();
    this.springTo(this.target + (event.key === on ? 1 : -1), 0);
  };

  protected build(): ReactNode {
    const { itemBuilder, itemCount, axis = "x", viewportFraction = 1, keep = 0 } = this.props;
    const { first, last } = this.shown;
    const { pages } = this;
    this.pages = new Map();
    for (let index = first - keep; index <= last + keep; index++) {
      if (itemCount !== undefined && (index < 0 || index >= itemCount)) continue;
      this.pages.set(index, pages.get(index) ?? itemBuilder(index, this.position));
    }
    const place = (index: number) => (page: number) => ({
      transform: `translate${axis.toUpperCase()}(${(index - page) * 100}%)`,
    });
    const margin = `${(1 - viewportFraction) * 50}%`;
    return (
      <div
        ref={this.attach}
        className={`pager ${axis}`}
        tabIndex={0}
        onKeyDown={this.pressKey}
        style={{ "--page-margin": margin } as CSSProperties}
      >
        {[...this.pages].map(([index, page]) => (
          <Animated key={index} by={this.position} style={place(index)}>
            <div className="fill" inert={index < first || index > last}>
              {page}
            </div>
          </Animated>
        ))}
      </div>
    );
  }
}
