import { SafeState } from "@/common/component/safe_state";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import type { RouteAware } from "@/toolkit/route_observer";
import type { Subscription } from "@/toolkit/stream";

/** Knows whether the learner really sees its page: on top, and with the app in the foreground. */
export abstract class ObserveVisibilityState<P extends object = {}>
  extends SafeState<P>
  implements RouteAware
{
  private appResumed = true;
  private lastVisibility: boolean | undefined;
  private lastPageVisibility: boolean | undefined;
  private lifecycle: Subscription | undefined;

  /** With true only other pages count as covering this one. It never changes. */
  protected get onlyObservePage(): boolean {
    return false;
  }

  protected onVisibilityChange(_visible: boolean): void {}

  /** As `onVisibilityChange`, but a dialog, popup or sheet over the page does not hide it. */
  protected onVisibilityChangeOnlyObservePage(_visible: boolean): void {}

  get isPageAtTop(): boolean {
    const { route } = this.context;
    if (!route || !this.onlyObservePage) return route?.isCurrent ?? false;
    return route.navigator?.routes.findLast((each) => each.kind === "page") === route;
  }

  get isVisible(): boolean {
    return this.isPageAtTop && this.appResumed;
  }

  protected override initState(): void {
    super.initState();
    this.lifecycle = platform.lifecycleChanges.listen((state) =>
      this.didChangeAppLifecycleState(state),
    );
  }

  protected override didChangeDependencies(): void {
    super.didChangeDependencies();
    const { route } = this.context;
    if (route) this.observer.subscribe(this, route);
  }

  didPush(): void {
    this.tellVisibility();
    this.tellPageVisibility();
  }

  didPushNext(): void {
    this.tellVisibility();
    if (this.context.navigator.top?.kind === "page") this.tellPageVisibility();
  }

  didPopNext(): void {
    this.tellVisibility();
    // Also after a dialog: the app may have been in the background meanwhile.
    this.tellPageVisibility();
  }

  didChangeAppLifecycleState(state: LifecycleState): void {
    this.appResumed = state === "resumed";
    this.tellVisibility();
    this.tellPageVisibility();
  }

  protected override dispose(): void {
    this.observer.unsubscribe(this);
    this.lifecycle?.cancel();
    super.dispose();
  }

  private get observer() {
    return this.onlyObservePage ? pageRouteObserver : routeObserver;
  }

  private tellVisibility(): void {
    const visible = this.isVisible;
    if (visible === this.lastVisibility) return;
    this.lastVisibility = visible;
    this.onVisibilityChange(visible);
  }

  private tellPageVisibility(): void {
    const visible = this.isVisible;
    if (visible === this.lastPageVisibility) return;
    this.lastPageVisibility = visible;
    this.onVisibilityChangeOnlyObservePage(visible);
  }
}
