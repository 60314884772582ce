import { platform } from "@/toolkit/platform";
import type { ViewContext } from "@/toolkit/view_context";

/** Whether anything lies over a page, be it a dialog or another app. */
export const isCovered = ({ navigator, route }: ViewContext) =>
  platform.lifecycle !== "resumed" || navigator.top !== route;
