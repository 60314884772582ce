import { css } from "@/toolkit/color";
import "@/common/component/indicators.css";

interface CustomActivityIndicatorProps {
  animating?: boolean;
  radius?: number;
  lineWidth?: number;
  lineColor?: number;
}

/** Three quarters of a circle that turn once a second. */
export function CustomActivityIndicator(props: CustomActivityIndicatorProps) {
  const { animating = true, radius = 12, lineWidth = 3, lineColor = 0xffffffff } = props;
  const length = 2 * Math.PI * radius;
  return (
    <svg
      className="turning"
      width={2 * radius}
      height={2 * radius}
      viewBox={`${-radius} ${-radius} ${2 * radius} ${2 * radius}`}
      style={{ display: "block", animationPlayState: animating ? "running" : "paused" }}
    >
      <circle
        r={radius}
        fill="none"
        stroke={css(lineColor)}
        strokeWidth={lineWidth}
        strokeLinecap="round"
        strokeDasharray={`${length * 0.75} ${length}`}
      />
    </svg>
  );
}
