import { type ReactNode, createRef } from "react";
import { yellow } from "@/common/constant/colors";
import { AnimationController } from "@/toolkit/animation";
import { css } from "@/toolkit/color";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

interface CustomizedProgressIndicatorProps {
  /** From 0 to 1; without it the arcs turn. */
  value?: number;
  semanticsLabel?: string;
  semanticsValue?: string;
  progressColor?: number | undefined;
  strokeWidth?: number;
  size?: number;
}

const rounds = 5;
const inset = 6;

/** The busy sign of the whole app: two arcs that turn against each other. */
export class CustomizedProgressIndicator extends State<CustomizedProgressIndicatorProps> {
  private animation!: AnimationController;
  private readonly outer = createRef<SVGPathElement>();
  private readonly inner = createRef<SVGPathElement>();

  private get size(): number {
    return Math.max(this.props.size ?? 33, 33);
  }

  protected override initState(): void {
    this.animation = this.own(new AnimationController({ duration: rounds * 1000 }));
    this.animation.addListener(() => this.draw());
    if (this.props.value === undefined) void this.animation.repeat();
  }

  protected override didUpdateWidget(): void {
    if (this.props.value === undefined) {
      if (!this.animation.isAnimating) void this.animation.repeat();
      return;
    }
    this.animation.stop();
    // React does not know how far the arcs have turned.
    this.draw();
  }

  private draw(): void {
    const [outer, inner] = this.arcs();
    this.outer.current?.setAttribute("d", outer);
    this.inner.current?.setAttribute("d", inner);
  }

  private arcs(): [outer: string, inner: string] {
    const isBusy = this.props.value === undefined;
    const time = isBusy ? this.animation.value * rounds : 0;
    const step = Math.min(Math.floor(time), rounds - 1);
    const turn = time % 1;
    const head = Math.min(turn * 2, 1);
    const tail = Math.max(turn * 2 - 1, 0);
    const sweep = Math.max((head - tail) * 1.5 * Math.PI, 0.001);
    const start = tail * 1.5 * Math.PI + turn * 1.7 * Math.PI - step * 0.8 * Math.PI;
    const radius = this.size / 2;
    return [
      arc(radius, radius, Math.PI / 2 - start, sweep + Math.PI / 3),
      arc(radius, radius - inset, 1.5 * Math.PI - start, sweep + Math.PI / 6),
    ];
  }

  protected build(): ReactNode {
    const { value, semanticsLabel = "加载中", semanticsValue } = this.props;
    const { progressColor = yellow, strokeWidth = 3 } = this.props;
    const [outer, inner] = this.arcs();
    const line = { fill: "none", stroke: css(progressColor), strokeWidth, strokeLinecap: "round" };
    return (
      <svg
        role="progressbar"
        aria-label={semanticsLabel}
        aria-valuetext={value === undefined ? semanticsValue : `${Math.round(value * 100)}%`}
        width={this.size}
        height={this.size}
        style={{ display: "block", overflow: "visible" }}
      >
        <path ref={this.outer} d={outer} {...(line as object)} />
        <path ref={this.inner} d={inner} {...(line as object)} />
      </svg>
    );
  }
}

/** The busy sign in the middle of its place. */
export function CentredProgress({ color }: { color?: number | undefined }) {
  return (
    <Box width="100%" height="100%" align="center">
      <CustomizedProgressIndicator progressColor={color} />
    </Box>
  );
}

/** Counter-clockwise from `start`, which is measured clockwise from the right. */
function arc(center: number, radius: number, start: number, sweep: number): string {
  const point = (angle: number) =>
    `${center + radius * Math.cos(angle)} ${center + radius * Math.sin(angle)}`;
  const isLong = sweep > Math.PI ? 1 : 0;
  return `M${point(start)} A${radius} ${radius} 0 ${isLong} 0 ${point(start - sweep)}`;
}
