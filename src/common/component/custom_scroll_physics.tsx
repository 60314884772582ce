import type { ReactNode } from "react";
import { TouchScrollView } from "@/toolkit/touch_scroll_view";

/** Around a very long list: a fling goes further than in others. */
export function CustomListScrollPhysics({ children }: { children: ReactNode }) {
  return <TouchScrollView friction={0.01}>{children}</TouchScrollView>;
}
