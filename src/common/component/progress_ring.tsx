import { useLayoutEffect, useRef } from "react";
import type { Animation } from "@/toolkit/animation";
import { css } from "@/toolkit/color";

interface ProgressRingProps {
  /** The part of the ring that is done. */
  by: Animation;
  radius: number;
  strokeWidth: number;
  progressColor: number;
  backgroundColor: number;
  /** Whether the ring is there before anything is done. */
  showsStart?: boolean;
}

/** Fills clockwise from the top. */
export function ProgressRing(props: ProgressRingProps) {
  const { by, radius, strokeWidth, progressColor, backgroundColor, showsStart = true } = props;
  const svg = useRef<SVGSVGElement>(null);
  const arc = useRef<SVGCircleElement>(null);
  const length = 2 * Math.PI * radius;
  useLayoutEffect(() => {
    const draw = () => {
      arc.current?.setAttribute("stroke-dasharray", `${length * by.value} ${length}`);
      if (svg.current) svg.current.style.opacity = showsStart || by.value > 0 ? "1" : "0";
    };
    draw();
    by.addListener(draw);
    return () => by.removeListener(draw);
  }, [by, length, showsStart]);
  const circle = { r: radius, fill: "none", strokeWidth };
  return (
    <svg
      ref={svg}
      width={2 * radius}
      height={2 * radius}
      viewBox={`${-radius} ${-radius} ${2 * radius} ${2 * radius}`}
      style={{ display: "block", overflow: "visible", transform: "rotate(-90deg)" }}
    >
      <circle {...circle} stroke={css(backgroundColor)} />
      <circle ref={arc} {...circle} stroke={css(progressColor)} />
    </svg>
  );
}
