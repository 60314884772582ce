import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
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

/** Answers whether the same learner still looks at the same page when it is asked later. */
export function watchPlace(): () => boolean {
  const isHere = watchLearner();
  const page = pageInFront();
  const tab = homeKey.state?.selectedIndex;
  return () => isHere() && page === pageInFront() && tab === homeKey.state?.selectedIndex;
}

export function isSameRoute(name: string): boolean {
  return currentRouteName() === name;
}
