import { afterBuild } from "@/toolkit/build_queue";
import { guarded } from "@/toolkit/guarded";
import { Live } from "@/toolkit/live";
import type { Route } from "@/toolkit/route";

/** Told of every change of the stack, in the turn in which it happens. */
export interface NavigatorObserver {
  didPush?(route: Route, previous: Route | undefined): void;
  didPop?(route: Route, previous: Route | undefined): void;
  didReplace?(route: Route, replaced: Route): void;
  didRemove?(route: Route, previous: Route | undefined): void;
}

/** A route on the screen. One that has left the stack stays until its transition has ended. */
export interface ShownRoute {
  readonly key: number;
  readonly route: Route;
  inStack: boolean;
  /** Hidden by an opaque route above it. */
  readonly covered: Live<boolean>;
  /** What was put in this one's place: it stays below until the other is settled. */
  successor?: ShownRoute;
}

/**
 * The stack of routes. It changes at once; what is seen follows, moved by the animations of the
 * routes.
 */
export class Navigator {
  private shown: readonly ShownRoute[] = [];
  private nextKey = 1;
  private readonly listeners = new Set<() => void>();

  constructor(private readonly observers: readonly NavigatorObserver[] = []) {}

  /** All that is on the screen, from the bottom to the top. */
  get shownRoutes(): readonly ShownRoute[] {
    return this.shown;
  }

  get routes(): readonly Route[] {
    return this.shown.filter((entry) => entry.inStack).map((entry) => entry.route);
  }

  get top(): Route | undefined {
    return this.routes.at(-1);
  }

  get first(): Route | undefined {
    return this.routes[0];
  }

  get canPop(): boolean {
    return this.routes.length > 1;
  }

  /** Whether a route is on its way out: until it has gone, nothing takes a tap. */
  get isLeaving(): boolean {
    return this.shown.some((entry) => entry.route.animation.status === "reverse");
  }

  /** Answers what the route is closed with. */
  push<T>(route: Route<T>): Promise<T | undefined> {
    const previous = this.top;
    this.add(route);
    this.tell((observer) => observer.didPush?.(route, previous));
    return route.popped;
  }

  /**
   * Puts `route` in place of the top one, which goes when the new one is in place. The first one
   * stays: the page that was to make way may just have been left.
   */
  replace<T>(route: Route<T>): Promise<T | undefined> {
    const replaced = this.shown.findLast((entry) => entry.inStack);
    if (!replaced || !this.canPop) return this.push(route);
    replaced.inStack = false;
    const successor = this.add(route);
    for (const entry of this.shown) {
      if (entry === replaced || entry.successor === replaced) entry.successor = successor;
    }
    replaced.route.complete(undefined);
    this.tell((observer) => observer.didReplace?.(route, replaced.route));
    return route.popped;
  }

  /** Closes the top route. The first one stays: answers false. */
  pop(value?: unknown): boolean {
    const entry = this.shown.findLast((each) => each.inStack);
    if (!entry || !this.canPop) return false;
    entry.inStack = false;
    this.discardReplaced(entry);
    entry.route.complete(value);
    if (entry.route.animation.value > 0) void entry.route.animation.reverse();
    else this.discard(entry);
    this.changed();
    this.tell((observer) => observer.didPop?.(entry.route, this.top));
    return true;
  }

  /**
   * Closes the top route as the learner asks for it, unless one of its guards refuses. Answers
   * false when only the first route is left and nothing keeps it.
   */
  async maybePop(value?: unknown): Promise<boolean> {
    const route = this.top;
    for (const guard of [...(route?.popGuards ?? [])]) {
      if (!(await guard())) return true;
    }
    if (this.top !== route) return true;
    return this.pop(value);
  }

  /** Closes routes from the top until `test` accepts one, or only the first is left. */
  popUntil(test: (route: Route) => boolean): void {
    while (this.top && !test(this.top) && this.pop());
  }

  /** Takes a route out of the stack without a transition. */
  remove(route: Route, value?: unknown): void {
    const entry = this.shown.find((each) => each.inStack && each.route === route);
    if (!entry || !this.canPop) return;
    const { routes } = this;
    const previous = routes[routes.indexOf(route) - 1];
    entry.inStack = false;
    this.discardReplaced(entry);
    route.complete(value);
    this.discard(entry);
    this.changed();
    this.tell((observer) => observer.didRemove?.(route, previous));
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private add(route: Route): ShownRoute {
    const { shown } = this;
    const entry: ShownRoute = {
      key: this.nextKey++,
      route,
      inStack: true,
      covered: new Live(false),
    };
    route.navigator = this;
    route.openTime = performance.now();
    if (shown.length === 0) route.animation.value = 1;
    route.animation.addStatusListener((status) => {
      if (status === "dismissed" && !entry.inStack) this.discard(entry);
      if (status === "completed") this.discardReplaced(entry);
      this.changed();
    });
    this.shown = [...shown, entry];
    this.changed();
    return entry;
  }

  private discard(entry: ShownRoute): void {
    this.shown = this.shown.filter((each) => each !== entry);
    entry.route.animation.dispose();
    entry.route.navigator = undefined;
  }

  /** A replaced route does not move out: it goes when its successor is in place or leaves. */
  private discardReplaced(successor: ShownRoute): void {
    for (const entry of this.shown) {
      if (entry.successor === successor) this.discard(entry);
    }
  }

  private changed(): void {
    afterBuild(() => {
      this.coverRoutes();
      for (const listener of [...this.listeners]) listener();
    });
  }

  private coverRoutes(): void {
    let isCovered = false;
    for (const { covered, route, inStack } of [...this.shown].reverse()) {
      covered.value = isCovered;
      if (inStack && route.opaque && route.animation.status === "completed") isCovered = true;
    }
  }

  private tell(call: (observer: NavigatorObserver) => void): void {
    for (const observer of this.observers) guarded(() => call(observer));
  }
}
