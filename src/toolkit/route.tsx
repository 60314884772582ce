import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, curved, Curves } from "@/toolkit/animation";
import { Completer } from "@/toolkit/completer";
import type { Navigator } from "@/toolkit/navigator";
import type { ViewContext } from "@/toolkit/view_context";

type RouteKind = "page" | "dialog" | "popup" | "sheet";

/** Asked before the learner closes a route; false keeps it open. */
export type PopGuard = () => boolean | Promise<boolean>;

interface RouteOptions {
  name?: string | undefined;
}

const doubleTapTime = 300;
const lessMotion = matchMedia("(prefers-reduced-motion: reduce)");

/** Something that the navigator shows: a page, or what stands over a page. */
export abstract class Route<T = unknown> {
  abstract readonly kind: RouteKind;
  readonly name: string | undefined;
  readonly popGuards = new Set<PopGuard>();
  /** The navigator that shows the route, from its push until it has left the screen. */
  navigator: Navigator | undefined;

  /** @internal */
  openTime = 0;

  private readonly result = new Completer<unknown>();
  private controller: AnimationController | undefined;

  constructor(options: RouteOptions = {}) {
    this.name = options.name;
  }

  /** Runs from 0 (out of sight) to 1 (in place) and back. */
  get animation(): AnimationController {
    const isStill = lessMotion.matches;
    this.controller ??= new AnimationController({
      duration: isStill ? 0 : this.transitionDuration,
      reverseDuration: isStill ? 0 : this.reverseTransitionDuration,
    });
    return this.controller;
  }

  /** The value that the route was closed with; undefined when it was closed without one. */
  get popped(): Promise<T | undefined> {
    return this.result.promise as Promise<T | undefined>;
  }

  get isCurrent(): boolean {
    return this.navigator?.top === this;
  }

  /** Whether it opened a moment ago: a tap that was meant for what is below must not close it. */
  get isNew(): boolean {
    return performance.now() - this.openTime < doubleTapTime;
  }

  get isFirst(): boolean {
    return this.navigator?.first === this;
  }

  /** An opaque route hides everything below it once it is in place. */
  get opaque(): boolean {
    return false;
  }

  get transitionDuration(): number {
    return 300;
  }

  get reverseTransitionDuration(): number {
    return this.transitionDuration;
  }

  /** 0xAARRGGBB, laid over what is below. */
  get barrierColor(): number {
    return 0;
  }

  /** Whether a tap outside the content closes the route. */
  get barrierDismissible(): boolean {
    return false;
  }

  get barrierLabel(): string | undefined {
    return undefined;
  }

  abstract build(context: ViewContext): ReactNode;

  /** Puts the route's content in motion; `animation` moves styles, it builds nothing again. */
  buildTransitions(content: ReactNode): ReactNode {
    return content;
  }

  /** Closes this very route, wherever it lies. */
  close(value?: T): void {
    if (this.isCurrent) this.navigator?.pop(value);
    else this.navigator?.remove(this, value);
  }

  /** @internal */
  complete(value: unknown): void {
    this.result.complete(value);
  }
}

interface PageRouteOptions extends RouteOptions {
  builder: (context: ViewContext) => ReactNode;
  fullscreenDialog?: boolean;
}

const pageCurve = Curves.fastOutSlowIn;

/** A whole page: it slides in from the right, and a swipe from the left edge closes it. */
export class PageRoute<T = unknown> extends Route<T> {
  readonly kind = "page";
  readonly builder: (context: ViewContext) => ReactNode;
  readonly fullscreenDialog: boolean;
  /** While a finger moves the page it follows the finger, not the curve. */
  isSwiped = false;

  constructor(options: PageRouteOptions) {
    super(options);
    this.builder = options.builder;
    this.fullscreenDialog = options.fullscreenDialog ?? false;
  }

  override get opaque(): boolean {
    return true;
  }

  get canSwipeBack(): boolean {
    return (
      !this.isFirst &&
      this.popGuards.size === 0 &&
      !this.fullscreenDialog &&
      this.animation.status === "completed" &&
      !this.isSwiped
    );
  }

  build(context: ViewContext): ReactNode {
    return this.builder(context);
  }

  override buildTransitions(content: ReactNode): ReactNode {
    return (
      <Animated
        by={this.animation}
        style={(value) => slide(this.isSwiped ? value : pageCurve(value))}
      >
        {content}
      </Animated>
    );
  }
}

const slide = (progress: number) => ({ transform: `translateX(${(1 - progress) * 100}%)` });

interface OverlayRouteOptions extends RouteOptions {
  builder: (context: ViewContext) => ReactNode;
  barrierColor?: number;
  barrierDismissible?: boolean;
  barrierLabel?: string;
  duration?: number;
}

/** What stands over a page with a dimmed barrier between them. */
abstract class OverlayRoute<T> extends Route<T> {
  constructor(private readonly options: OverlayRouteOptions) {
    super(options);
  }

  override get barrierColor(): number {
    return this.options.barrierColor ?? 0x99000000;
  }

  override get barrierDismissible(): boolean {
    return this.options.barrierDismissible ?? true;
  }

  override get barrierLabel(): string | undefined {
    return this.options.barrierLabel;
  }

  override get transitionDuration(): number {
    return this.options.duration ?? 200;
  }

  build(context: ViewContext): ReactNode {
    return this.options.builder(context);
  }
}

/** Fades in at the middle of the screen. */
export class DialogRoute<T = unknown> extends OverlayRoute<T> {
  readonly kind = "dialog";

  override buildTransitions(content: ReactNode): ReactNode {
    return (
      <Animated
        by={curved(this.animation, Curves.easeOut)}
        className="place-center"
        style={(value) => ({ opacity: value })}
      >
        {content}
      </Animated>
    );
  }
}

/** Rises from the bottom edge. */
export class PopupRoute<T = unknown> extends OverlayRoute<T> {
  readonly kind: RouteKind = "popup";

  protected get position(): Animation {
    return curved(this.animation, Curves.fastOutSlowIn);
  }

  override buildTransitions(content: ReactNode): ReactNode {
    return (
      <div className="place-bottom">
        <Animated
          by={this.position}
          style={(value) => ({ transform: `translateY(${(1 - value) * 100}%)` })}
        >
          {content}
        </Animated>
      </div>
    );
  }
}
