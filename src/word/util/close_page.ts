import type { ViewContext } from "@/toolkit/view_context";

/** Closes a page and what lies over it. Answers whether it was still there. */
export function closePage({ navigator, route }: ViewContext): boolean {
  if (!route || !navigator.routes.includes(route)) return false;
  navigator.popUntil((each) => each === route);
  route.close();
  return true;
}
