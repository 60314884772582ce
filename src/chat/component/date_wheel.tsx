import type { CSSProperties } from "react";
import { Wheel } from "@/common/component/wheel";
import { Animated } from "@/toolkit/animated";
import { css } from "@/toolkit/color";
import type { ViewKey } from "@/toolkit/state";

const rowHeight = 32;
const radius = 118;
const rowAngle = rowHeight / radius;
/** How many rows can be seen above the middle one, and below it. */
const reach = 5;

interface DateWheelProps {
  viewKey: ViewKey<Wheel>;
  /** The row in the middle at the start; there is no first and no last one. */
  initialRow: number;
  textOf: (row: number) => string;
  colorOf: (row: number) => number;
  label: string;
  /** The width of the longest text. */
  labelWidth: number;
  onChanged: (row: number) => void;
  onRest: () => void;
}

/** One of the wheels that together show a date. */
export function DateWheel({ textOf, colorOf, labelWidth, ...props }: DateWheelProps) {
  const turn = (position: number) => ({
    transform: `translateZ(${-radius}px) rotateX(${position * rowAngle}rad)`,
  });
  const buildRow = (row: number, isChosen: boolean) => (
    <div key={row} style={{ transform: `rotateX(${-row * rowAngle}rad) translateZ(${radius}px)` }}>
      <div className={isChosen ? "label chosen" : "label"} style={{ color: css(colorOf(row)) }}>
        {textOf(row)}
      </div>
    </div>
  );
  return (
    <Wheel
      {...props}
      className="date-wheel"
      style={{ "--label-width": labelWidth } as CSSProperties}
      rowHeight={rowHeight}
      readOut={textOf}
      build={(chosen, position) => (
        <>
          <Animated by={position} className="drum" style={turn}>
            {Array.from({ length: 2 * reach + 1 }, (_, index) =>
              buildRow(chosen - reach + index, index === reach),
            )}
          </Animated>
          <div className="fill veil" />
        </>
      )}
    />
  );
}
