import { type ReactNode, useLayoutEffect, useRef } from "react";
import { scrollByTouch, type TouchScrollOptions } from "@/toolkit/touch_scroll";

/** Around a list, in whose place it stands: scrolls the list by finger as `scrollByTouch` does. */
export function TouchScrollView(props: TouchScrollOptions & { children: ReactNode }) {
  const { friction, takes, children } = props;
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (element.current) return scrollByTouch(element.current, { friction, takes });
  }, [friction, takes]);
  return (
    <div ref={element} className="touch-scroll">
      {children}
    </div>
  );
}
