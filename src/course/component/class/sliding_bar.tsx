import type { ReactNode } from "react";
import "@/course/component/class/class_bars.css";

interface SlidingBarProps {
  side: "top" | "bottom";
  isVisible: boolean;
  children: ReactNode;
}

/** A bar at an edge of the film, which can be moved out of the way. */
export function SlidingBar({ side, isVisible, children }: SlidingBarProps) {
  return (
    <div className={`class-bar ${side}${isVisible ? "" : " away"}`} inert={!isVisible}>
      {children}
    </div>
  );
}
