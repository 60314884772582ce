import { recogniseDrags } from "@/toolkit/drag";
import type { PageRoute } from "@/toolkit/route";

/** How far from the left edge a swipe may begin. */
export const edgeWidth = 20;

/** Lets a swipe from the left edge of `element` move its page out. */
export function attachBackSwipe(element: HTMLElement, route: PageRoute, edge: () => number) {
  const { animation } = route;

  const settle = async (velocity: number) => {
    if (!route.navigator?.routes.includes(route)) return;
    const wantsToClose = Math.abs(velocity) >= 1 ? velocity > 0 : animation.value <= 0.5;
    // Another page may have opened over the one under the finger.
    const closes = wantsToClose && route.isCurrent;
    const speed = Math.abs(velocity) >= 1 ? Math.abs(velocity) : 1;
    await animation.fling(closes ? -speed : speed);
    route.isSwiped = false;
    if (closes) route.close();
  };

  return recogniseDrags(element, {
    axis: "x",
    goesFirst: true,
    accepts: (event) => {
      const offset = event.clientX - element.getBoundingClientRect().left;
      const inText = event.target instanceof Element && event.target.matches("input, textarea");
      return offset <= Math.max(edge(), edgeWidth) && route.canSwipeBack && !inText;
    },
    onStart: () => {
      route.isSwiped = true;
    },
    onUpdate: (delta) => {
      // The back key may have closed the page under the finger.
      if (route.isCurrent) animation.value -= delta / element.clientWidth;
    },
    onEnd: (velocity) => void settle(velocity / element.clientWidth),
  });
}
