import {
  Component,
  createRef,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from "react";
import { Animated } from "@/toolkit/animated";
import { attachBackSwipe } from "@/toolkit/back_swipe";
import { css } from "@/toolkit/color";
import type { Navigator, ShownRoute } from "@/toolkit/navigator";
import { PageRoute, type PopGuard, type Route } from "@/toolkit/route";
import { useViewContext, type ViewContext, ViewContextSlot } from "@/toolkit/view_context";

export type ErrorView = (error: unknown, route: Route) => ReactNode;

interface NavigatorViewProps {
  navigator: Navigator;
  errorView: ErrorView;
}

/** Shows the routes of a navigator, one above the other. */
export function NavigatorView({ navigator, errorView }: NavigatorViewProps) {
  const shield = useRef<HTMLDivElement>(null);
  const shownRoutes = useSyncExternalStore(navigator.listen, () => navigator.shownRoutes);
  useLayoutEffect(() => {
    const update = () => {
      if (shield.current) shield.current.hidden = !navigator.isLeaving;
    };
    return navigator.listen(update);
  }, [navigator]);
  return (
    <>
      {shownRoutes.map((shown) => (
        <RouteView key={shown.key} shown={shown} navigator={navigator} errorView={errorView} />
      ))}
      <div ref={shield} className="fill" hidden />
    </>
  );
}

interface RouteViewProps extends NavigatorViewProps {
  shown: ShownRoute;
}

/** One route: its barrier and its content. A view that throws takes down only its own route. */
class RouteView extends Component<RouteViewProps, { failure?: { error: unknown } }> {
  static override contextType = ViewContextSlot;
  declare readonly context: ViewContext;
  override state: { failure?: { error: unknown } } = {};

  private readonly element = createRef<HTMLDivElement>();
  private place: ViewContext | undefined;
  private readonly endings: (() => void)[] = [];

  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  override shouldComponentUpdate(_props: RouteViewProps, state: object): boolean {
    return state !== this.state;
  }

  override componentDidMount(): void {
    const { shown, navigator } = this.props;
    const { route } = shown;
    const element = this.element.current;
    if (!element) return;
    this.endings.push(navigator.listen(() => this.showPlace()));
    if (route instanceof PageRoute) {
      this.endings.push(attachBackSwipe(element, route, () => this.context.screen.padding.left));
    }
    if (shown.inStack && route.animation.status === "dismissed") void route.animation.forward();
    this.showPlace();
  }

  override componentWillUnmount(): void {
    for (const end of this.endings) end();
  }

  /** Hides or blocks a route below others without building it again. */
  private showPlace(): void {
    const { shown, navigator } = this.props;
    const element = this.element.current;
    element?.classList.toggle("hidden-place", shown.covered);
    element?.toggleAttribute("inert", shown.route !== navigator.top);
  }

  override render(): ReactNode {
    const { shown, navigator, errorView } = this.props;
    const { route, activity } = shown;
    const { failure } = this.state;
    this.place ??= this.context.with({ navigator, route, activity });
    const content = failure ? errorView(failure.error, route) : route.build(this.place);
    return (
      <ViewContextSlot value={this.place}>
        <div ref={this.element} className={`fill route ${route.kind}`}>
          {route.barrierColor !== 0 && <Barrier route={route} />}
          {route.buildTransitions(content)}
        </div>
      </ViewContextSlot>
    );
  }
}

function Barrier({ route }: { route: Route }) {
  const dismiss = () => {
    if (route.barrierDismissible) void route.navigator?.maybePop();
  };
  return (
    <Animated by={route.animation} className="fill" style={(value) => ({ opacity: value })}>
      <div
        className="fill"
        aria-label={route.barrierLabel}
        style={{ background: css(route.barrierColor) }}
        onClick={dismiss}
      />
    </Animated>
  );
}

/** Asks `onPop` before the learner closes the route around it; false keeps the route open. */
export function PopScope({ onPop, children }: { onPop: PopGuard; children?: ReactNode }) {
  const { route } = useViewContext();
  const latest = useRef(onPop);
  latest.current = onPop;
  useEffect(() => {
    const guard = () => latest.current();
    route?.popGuards.add(guard);
    return () => void route?.popGuards.delete(guard);
  }, [route]);
  return children;
}
