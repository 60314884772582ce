import {
  type CSSProperties,
  type Key,
  type KeyboardEvent,
  type ReactNode,
  useCallback,
} from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, type Curve, springMotion } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import { Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { State } from "@/toolkit/state";

const pageSpring = { mass: 1, stiffness: 560, damping: 45 };
/** In pages per second: a faster release turns the page. */
const flickSpeed = 0.2;

type ItemBuilder = (index: number, position: Animation) => ReactNode;

interface PagerProps {
  /**
   * Builds a page; `position` is the pager's place, counted in pages. A page is built again when
   * this is another function, so an inline one builds all pages with the view around the pager.
   */
  itemBuilder: ItemBuilder;
  /** Names what a page shows, so that the page goes along when its index changes. */
  keyOf?: ((index: number) => Key) | undefined;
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
  /** Whatever has been built stays so, however far away; needs an `itemCount`. */
  keepsBuilt?: boolean;
  /** Told of every page that comes to the middle. */
  onPageChanged?: ((index: number) => void) | undefined;
  /** Told of every movement. */
  onMoved?: (() => void) | undefined;
  /** Told where the pager has come to rest. */
  onRest?: ((index: number) => void) | undefined;
}

interface PageRange {
  first: number;
  last: number;
}

/**
 * Pages side by side, or one below the other, turned by finger or by code. The page that the pager
 * is bound for is the one in front.
 */
export class Pager extends State<PagerProps> {
  private position!: AnimationController;
  private shown!: PageRange;
  private middle = 0;
  /** Where the position comes to rest. */
  private target = 0;
  private readonly keyInFront = new Live<Key>(0);
  private drag: { start: number; target: number } | undefined;
  private built = new Set<Key>();

  /** The place in pages; a fraction while the pager moves. */
  get page(): number {
    return this.position.value;
  }

  jumpToPage(index: number): void {
    this.drag = undefined;
    this.bindFor(index);
    this.position.value = this.target;
    this.rest();
  }

  /** The promise ends with the motion; never when a finger or another call cuts it short. */
  async animateToPage(index: number, options: { duration: number; curve?: Curve }): Promise<void> {
    this.drag = undefined;
    this.bindFor(index);
    await this.position.animateTo(this.target, options);
    this.rest();
  }

  protected override initState(): void {
    this.bindFor(this.props.initialPage ?? 0);
    this.middle = this.target;
    this.position = this.own(
      new AnimationController({
        value: this.target,
        lowerBound: -Infinity,
        upperBound: Infinity,
      }),
    );
    this.position.addListener(() => this.moved());
  }

  override componentDidUpdate(): void {
    // Pages may have gone, or have come in before the one in front.
    if (this.target !== this.inRange(this.target)) this.jumpToPage(this.target);
    else this.bindFor(this.target);
  }

  private bindFor(page: number): void {
    this.target = this.inRange(page);
    this.keyInFront.value = this.keyAt(this.target);
  }

  private keyAt(index: number): Key {
    return this.props.keyOf?.(index) ?? index;
  }

  private moved(): void {
    this.props.onMoved?.();
    const { first, last } = this.range();
    if (first !== this.shown.first || last !== this.shown.last) this.setState();
    const middle = Math.round(this.page);
    if (middle === this.middle) return;
    this.middle = middle;
    this.props.onPageChanged?.(middle);
  }

  private rest(): void {
    // Now there is time to build the neighbours.
    this.setState();
    this.props.onRest?.(this.target);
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
      // The page under the finger is leaving.
      goesFirst: () => this.position.isAnimating,
      takes: (direction) =>
        !this.props.locked && this.inRange(this.target - direction) !== this.target,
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
    void this.springTo(next, velocity);
  }

  private async springTo(page: number, velocity: number): Promise<void> {
    this.bindFor(page);
    const motion = springMotion({ ...pageSpring, from: this.page, to: this.target, velocity });
    await this.position.animateWith((elapsed) => {
      const { value, done } = motion(elapsed);
      return { value: this.inRange(value), done };
    }, this.target);
    this.rest();
  }

  private readonly pressKey = (event: KeyboardEvent) => {
    const [back, on] =
      this.props.axis === "y" ? ["ArrowUp", "ArrowDown"] : ["ArrowLeft", "ArrowRight"];
    const isMine = event.target === event.currentTarget && !this.props.locked;
    if (!isMine || (event.key !== back && event.key !== on)) return;
    event.preventDefault();
    void this.springTo(this.target + (event.key === on ? 1 : -1), 0);
  };

  protected build(): ReactNode {
    const { axis = "x", viewportFraction = 1 } = this.props;
    const margin = `${(1 - viewportFraction) * 50}%`;
    return (
      <div
        ref={this.attach}
        className={`pager ${axis}`}
        tabIndex={0}
        onKeyDown={this.pressKey}
        style={{ "--page-margin": margin } as CSSProperties}
      >
        {this.buildPages()}
      </div>
    );
  }

  private buildPages(): ReactNode {
    const { itemBuilder, itemCount, axis = "x", keep = 0, keepsBuilt = false } = this.props;
    const { first, last } = (this.shown = this.range());
    const isMoving = this.drag !== undefined || this.position.isAnimating;
    const before = this.built;
    this.built = new Set();
    const pages: ReactNode[] = [];
    const reach = keepsBuilt ? (itemCount ?? keep) : keep;
    for (let index = first - reach; index <= last + reach; index++) {
      if (itemCount !== undefined && (index < 0 || index >= itemCount)) continue;
      const key = this.keyAt(index);
      const isInSight = index >= first && index <= last;
      const isNear = index >= first - keep && index <= last + keep;
      if (!isInSight && (isMoving || !isNear) && !before.has(key)) continue;
      this.built.add(key);
      const place = (page: number) => ({
        transform: `translate${axis.toUpperCase()}(${(index - page) * 100}%)`,
      });
      pages.push(
        <Animated key={key} by={this.position} style={place}>
          <div className="fill" inert={!isInSight}>
            <Page
              index={index}
              position={this.position}
              itemBuilder={itemBuilder}
              isFront={() => this.keyInFront.value === key}
            />
          </div>
        </Animated>,
      );
    }
    return pages;
  }
}

interface PageProps {
  index: number;
  position: Animation;
  itemBuilder: ItemBuilder;
  isFront: () => boolean;
}

function Page({ index, position, itemBuilder, isFront }: PageProps) {
  const build = useCallback(() => itemBuilder(index, position), [index, position, itemBuilder]);
  return <Part isFront={isFront} build={build} />;
}
