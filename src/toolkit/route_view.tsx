import {
  memo,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useSyncExternalStore,
} from "react";
import { Animated } from "@/toolkit/animated";
import { attachBackSwipe } from "@/toolkit/back_swipe";
import { Boundary } from "@/toolkit/boundary";
import { css } from "@/toolkit/color";
import type { Navigator, ShownRoute } from "@/toolkit/navigator";
import { PageRoute, type PopGuard, type Route } from "@/toolkit/route";
import type { Screen } from "@/toolkit/screen";
import { State } from "@/toolkit/state";
import { useViewContext, ViewContextSlot } from "@/toolkit/view_context";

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
const RouteView = memo(function RouteView({ shown, navigator, errorView }: RouteViewProps) {
  const outer = useContext(ViewContextSlot);
  const { route, activity } = shown;
  const place = useMemo(
    () => outer.with({ navigator, route, activity }),
    [outer, navigator, route, activity],
  );
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (element.current) return showRoute(element.current, shown, navigator, outer.screen);
  }, [shown, navigator, outer]);
  const isPage = route.kind === "page";
  return (
    <ViewContextSlot value={place}>
      <div
        ref={element}
        className={`fill route ${route.kind}`}
        role={isPage ? undefined : "dialog"}
        aria-modal={isPage ? undefined : true}
      >
        {!isPage && <Barrier route={route} />}
        <Boundary fallback={(error) => errorView(error, route)}>
          <RouteContent route={route} />
        </Boundary>
      </div>
    </ViewContextSlot>
  );
});

/** Built again only when the route reads something of the screen that has changed. */
class RouteContent extends State<{ route: Route }> {
  protected build(): ReactNode {
    const { route } = this.props;
    return route.buildTransitions(route.build(this.context));
  }
}

/** Brings a route in, and hides or blocks it below others without building it again. */
function showRoute(
  element: HTMLElement,
  shown: ShownRoute,
  navigator: Navigator,
  screen: Screen,
): () => void {
  const { route } = shown;
  const focused = document.activeElement;
  const showPlace = () => {
    element.classList.toggle("hidden-place", shown.covered);
    element.toggleAttribute("inert", route !== navigator.top);
  };
  const endings = [navigator.listen(showPlace)];
  if (route instanceof PageRoute) {
    endings.push(attachBackSwipe(element, route, () => screen.padding.left));
  }
  if (shown.inStack && route.animation.status === "dismissed") void route.animation.forward();
  showPlace();
  return () => {
    for (const end of endings) end();
    returnFocus(focused);
  };
}

/** Not to a text field, which would bring up the keyboard. */
function returnFocus(element: Element | null): void {
  if (document.activeElement !== document.body || !(element instanceof HTMLElement)) return;
  if (!element.matches("input, textarea")) element.focus({ preventScroll: true });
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
