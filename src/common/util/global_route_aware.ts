import { RouteObserver } from "@/toolkit/route_observer";

/** Tells pages of everything that covers them. */
export const routeObserver = new RouteObserver();

/** Tells pages of other pages only, not of dialogs, popups and sheets. */
export const pageRouteObserver = new RouteObserver((route) => route.kind === "page");
