import { homeKey } from "@/common/util/home_key";
import type { Route } from "@/toolkit/route";

/** The route on top of all others. */
export function currentRoute(): Route | undefined {
  return homeKey.context?.navigator.top;
}

export function currentRouteName(): string | undefined {
  const route = currentRoute();
  return route ? route.name : "";
}

/** The page that the learner looks at, also when a dialog lies over it. */
export function pageInFront(): Route | undefined {
  return homeKey.context?.navigator.routes.findLast(({ kind }) => kind === "page");
}

export function isSameRoute(name: string): boolean {
  return currentRouteName() === name;
}
