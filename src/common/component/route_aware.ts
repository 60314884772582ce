import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import type { RouteAware, RouteObserver } from "@/toolkit/route_observer";
import type { State } from "@/toolkit/state";

// A mixin's constructor must take any arguments.
// oxlint-disable-next-line typescript/no-explicit-any
type StateClass = abstract new (...args: any[]) => State<any>;

function aware(observer: RouteObserver) {
  return <B extends StateClass>(Base: B) => {
    abstract class Aware extends Base implements RouteAware {
      didPush(): void {}
      didPushNext(): void {}
      didPop(): void {}
      didPopNext(): void {}

      protected override didChangeDependencies(): void {
        super.didChangeDependencies();
        const { route } = this.context;
        if (route) observer.subscribe(this, route);
      }

      protected override dispose(): void {
        observer.unsubscribe(this);
        super.dispose();
      }
    }
    return Aware;
  };
}

/** Tells a page when another page covers it or goes from above it. */
export const PageRouteAware = aware(pageRouteObserver);

/** As `PageRouteAware`, and dialogs, popups and sheets count as well. */
export const AllRouteAware = aware(routeObserver);
