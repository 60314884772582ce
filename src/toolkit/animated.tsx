import { type ReactNode, useCallback, useLayoutEffect, useRef } from "react";
import type { Animation } from "@/toolkit/animation";

/** Written to the element as it is, so lengths carry their unit. */
export interface MovingStyle {
  transform?: string;
  transformOrigin?: string;
  opacity?: number;
  width?: string;
  height?: string;
  color?: string;
  backgroundColor?: string;
}

interface AnimatedProps {
  by: Animation;
  /** The style at a value; the same properties at every value. */
  style: (value: number) => MovingStyle;
  className?: string;
  children?: ReactNode;
}

/** Moves its content with an animation, without building it again. */
export function Animated({ by, style, className, children }: AnimatedProps) {
  const element = useRef<HTMLDivElement>(null);
  const latest = useRef(style);
  latest.current = style;
  const apply = useCallback(() => {
    Object.assign(element.current?.style ?? {}, latest.current(by.value));
  }, [by]);
  useLayoutEffect(apply);
  useLayoutEffect(() => {
    by.addListener(apply);
    return () => by.removeListener(apply);
  }, [by, apply]);
  return (
    <div ref={element} className={className}>
      {children}
    </div>
  );
}
