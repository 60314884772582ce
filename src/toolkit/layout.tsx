import type { CSSProperties, ReactNode, Ref } from "react";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { css } from "@/toolkit/color";

export interface BoxProps extends BoxStyle {
  ref?: Ref<HTMLDivElement> | undefined;
  children?: ReactNode;
}

const places = {
  start: "flex-start",
  center: "center",
  end: "flex-end",
  between: "space-between",
  around: "space-around",
  evenly: "space-evenly",
  stretch: "stretch",
  baseline: "baseline",
} as const;

type Main = "start" | "center" | "end" | "between" | "around" | "evenly";
type Cross = "start" | "center" | "end" | "stretch" | "baseline";

interface AlignedBoxProps extends BoxProps {
  /** Where the content stands when it is smaller than the box; without it the content fills it. */
  align?: "center" | "bottom" | "top" | "left" | "right" | undefined;
}

const alignments: Record<NonNullable<AlignedBoxProps["align"]>, CSSProperties> = {
  center: { alignItems: "center", justifyContent: "center" },
  top: { alignItems: "flex-start", justifyContent: "center" },
  bottom: { alignItems: "flex-end", justifyContent: "center" },
  left: { alignItems: "center", justifyContent: "flex-start" },
  right: { alignItems: "center", justifyContent: "flex-end" },
};

export function Box({ ref, align, children, ...style }: AlignedBoxProps) {
  const aligned = align && { display: "flex", ...alignments[align] };
  return (
    <div ref={ref} style={{ ...boxStyle(style), ...aligned }}>
      {children}
    </div>
  );
}

interface LineProps extends BoxProps {
  /** Around what has the role "tab". */
  role?: "tablist" | undefined;
  main?: Main | undefined;
  /** In the middle unless another place is given. */
  cross?: Cross | undefined;
  gap?: number | undefined;
}

function line(className: string) {
  return function Line({ ref, role, main, cross = "center", gap, children, ...style }: LineProps) {
    const placed = { ...boxStyle(style), alignItems: places[cross], gap } as CSSProperties;
    if (main) placed.justifyContent = places[main];
    return (
      <div ref={ref} role={role} className={className} style={placed}>
        {children}
      </div>
    );
  };
}

/** Children side by side. They keep their width; one with `flex` takes the room that is left. */
export const Row = line("row");
/** Children one below the other. */
export const Column = line("column");

/** Children on top of each other, each placed by `left`, `top`, `right` and `bottom`. */
export function Stack({ ref, children, ...style }: BoxProps) {
  return (
    <div ref={ref} className="stack" style={boxStyle(style)}>
      {children}
    </div>
  );
}

interface HairlineProps extends Omit<BoxStyle, "border" | "color"> {
  color: number;
}

/** The thinnest line there is. It lies flat, or stands with a `height`. */
export function Hairline({ color, ...style }: HairlineProps) {
  const side = style.height === undefined ? "borderTop" : "borderLeft";
  // Browsers round a thin box away, but no border.
  return <div style={{ ...boxStyle(style), [side]: `0.5px solid ${css(color)}` }} />;
}
