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
import { Derived } from "@/toolkit/live";
import type { Navigator, ShownRoute } from "@/toolkit/navigator";
import { PageRoute, type PopGuard, type Route } from "@/toolkit/route";
import type { Screen } from "@/toolkit/screen";
import { State } from "@/toolkit/state";
import { useViewContext, ViewContextSlot } from "@/toolkit/view_context";

interface NavigatorViewProps {
  navigator: Navigator;
}

/** Shows the routes of a navigator, one above the other. */
export function NavigatorView({ navigator }: NavigatorViewProps) {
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
        <RouteView key={shown.key} shown={shown} navigator={navigator} />
      ))}
      <div ref={shield} className="fill" hidden />
    </>
  );
}

interface RouteViewProps extends NavigatorViewProps {
  shown: ShownRoute;
}

/** One route: its barrier and its content. A view that throws takes down only its own route. */
const RouteView = memo(function RouteView({ shown, navigator }: RouteViewProps) {
  const outer = useContext(ViewContextSlot);
  const { route } = shown;
  const place = useMemo(() => {
    const front = new Derived(() => outer.front.value && !shown.covered.value);
    return outer.with({ navigator, route, front });
  }, [outer, navigator, route, shown]);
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
        <Boundary fallback={outer.errorView}>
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
  const hadRing = focused?.matches(":focus-visible") ?? false;
  if (route.kind !== "page") takeFocus(element);
  const showPlace = () => {
    element.classList.toggle("hidden-place", shown.covered.value);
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
    const { activeElement } = document;
    if (activeElement === document.body || element.contains(activeElement)) {
      returnFocus(focused, hadRing);
    }
  };
}

/** A dialog is named by its first text. */
function takeFocus(element: HTMLElement): void {
  const title = element.querySelector(".text")?.textContent;
  if (title) element.ariaLabel = title;
  element.tabIndex = -1;
  if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
}

/** Not to a text field, which would bring up the keyboard, nor to the body, which takes none. */
function returnFocus(element: Element | null, hadRing: boolean): void {
  if (element === document.body) return;
  if (!(element instanceof HTMLElement) || element.matches("input, textarea")) return;
  element.focus({ preventScroll: true });
  if (hadRing) return;
  // The browser shows one to whoever has typed before.
  element.style.outline = "none";
  element.addEventListener("blur", () => (element.style.outline = ""), { once: true });
}

function Barrier({ route }: { route: Route }) {
  const dismiss = () => {
    if (route.barrierDismissible && !route.isNew) void route.navigator?.maybePop();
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
