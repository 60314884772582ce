import { guarded } from "@/toolkit/guarded";
import type { NavigatorObserver } from "@/toolkit/navigator";
import type { Route } from "@/toolkit/route";

/** Told when its route is covered by another one and when it is on top again. */
export interface RouteAware {
  didPush?(): void;
  didPushNext?(): void;
  didPop?(): void;
  didPopNext?(): void;
}

/** Tells subscribers what happens directly above their route, counting only routes of one kind. */
export class RouteObserver implements NavigatorObserver {
  private readonly subscribers = new Map<Route, Set<RouteAware>>();

  constructor(private readonly counts: (route: Route) => boolean = () => true) {}

  /** A repeated subscription has no effect; the first one calls `didPush` at once. */
  subscribe(subscriber: RouteAware, route: Route): void {
    const subscribers = this.subscribers.get(route) ?? new Set();
    this.subscribers.set(route, subscribers);
    if (subscribers.has(subscriber)) return;
    subscribers.add(subscriber);
    subscriber.didPush?.();
  }

  unsubscribe(subscriber: RouteAware): void {
    for (const [route, subscribers] of this.subscribers) {
      subscribers.delete(subscriber);
      if (subscribers.size === 0) this.subscribers.delete(route);
    }
  }

  didPush(route: Route, previous: Route | undefined): void {
    if (!previous || !this.counts(route) || !this.counts(previous)) return;
    this.tell(previous, (subscriber) => subscriber.didPushNext?.());
  }

  didPop(route: Route, previous: Route | undefined): void {
    if (!previous || !this.counts(route) || !this.counts(previous)) return;
    this.tell(previous, (subscriber) => subscriber.didPopNext?.());
    this.tell(route, (subscriber) => subscriber.didPop?.());
  }

  /** A route below the top one was taken out, which may have been all that covered `previous`. */
  didRemove(route: Route, previous: Route | undefined): void {
    if (!previous || !this.counts(route) || !this.counts(previous)) return;
    if (previous.navigator?.routes.findLast(this.counts) !== previous) return;
    this.tell(previous, (subscriber) => subscriber.didPopNext?.());
  }

  private tell(route: Route, call: (subscriber: RouteAware) => void): void {
    for (const subscriber of [...(this.subscribers.get(route) ?? [])]) {
      guarded(() => call(subscriber));
    }
  }
}
