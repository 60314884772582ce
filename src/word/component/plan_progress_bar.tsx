/*
 * Draws a ring as SVG arcs and moves it from its former share to the new one. The widget creates
 * the animation when there is first something to fill and hands it to its owner, who has to run
 * it. A later change of `progress` rewinds that same animation and gives it a new duration, so the
 * owner must run it again. What is drawn follows from `from`, `progress` and the eased animation
 * value at each build.
 */
import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { AnimationController, Curves } from "@/toolkit/animation";
import { css } from "@/toolkit/color";

const fullTime = 1500;

/** What a ring shows of a share, so that a small one can be seen. */
export function ringShare(share: number): number {
  // 0.01 is raised to 0.08 and 1.2 is cut to 1, while 0 stays 0 so that nothing done looks like
  // nothing.
  return share > 0 ? Math.min(Math.max(share, 0.08), 1) : 0;
}

interface PlanProgressBarProps {
  width: number;
  /** A lower bar has a wider gap at its foot. */
  height: number;
  lineColor: number;
  progressColor: number;
  /** Glows around the progress. */
  shadowColor?: number;
  lineWidth?: number;
  dotRadius?: number;
  /** From 0 to 1. */
  progress: number;
  /** Gets what fills the ring, once; the ring never begins by itself. */
  onAnimationReady: (filling: AnimationController) => void;
}

/** A ring, open at its foot, that shows how much of something is done. */
export class PlanProgressBar extends SafeState<PlanProgressBarProps> {
  private filling: AnimationController | undefined;
  private from = 0;
  private hasDot = this.props.progress > 0;

  protected override initState(): void {
    super.initState();
    // With a progress of 0 this makes no animation, and the owner hears of one only when the
    // progress first changes.
    this.moveFrom(0);
  }

  protected override didUpdateWidget({ progress }: PlanProgressBarProps): void {
    const isResting = this.filling?.status === "completed";
    // `progress` is the former value here; the new one is in `this.props`. A ring at rest, empty
    // or full, goes without its dot until the animation runs forward again.
    if (isResting && (progress === 0 || progress === 1)) this.hasDot = false;
    this.moveFrom(progress);
  }

  private moveFrom(from: number): void {
    const { progress, onAnimationReady } = this.props;
    // An unchanged share must not rewind the ring, or a mere rebuild of the parent would empty it.
    if (progress === from) return;
    this.from = from;
    // The speed is the same for any distance: from 0.25 to 0.75 takes half of `fullTime`, 750 ms.
    const duration = Math.trunc(Math.abs(progress - from) * fullTime);
    if (this.filling) {
      this.filling.duration = duration;
      // Back at 0, the ring shows `from` until the owner runs it.
      this.filling.reset();
      return;
    }
    const filling = this.own(new AnimationController({ duration }));
    this.filling = filling;
    filling.addListener(this.updateUI);
    filling.addStatusListener((status) => {
      if (status === "forward") this.hasDot = true;
    });
    onAnimationReady(filling);
  }

  private get value(): number {
    const { from, filling } = this;
    const { progress } = this.props;
    return filling ? from + (progress - from) * Curves.easeOut(filling.value) : progress;
  }

  protected build(): ReactNode {
    const { width, height, lineColor, progressColor, shadowColor } = this.props;
    const { lineWidth = 6, dotRadius = 4 } = this.props;
    const { value } = this;
    const radius = width / 2;
    const gap = Math.acos((height - radius - lineWidth / 2) / radius);
    const start = Math.PI / 2 + gap;
    const sweep = 2 * (Math.PI - gap);
    const arc = (share: number, color: number) => (
      <path
        d={arcOf(radius, start, sweep * share)}
        fill="none"
        stroke={css(color)}
        strokeWidth={lineWidth}
        strokeLinecap="round"
      />
    );
    const glow = shadowColor && `drop-shadow(0 0 8px ${css(shadowColor)})`;
    const end = start + sweep * value;
    return (
      <svg
        width={width}
        height={height}
        viewBox={`${-radius} ${-radius} ${width} ${height}`}
        style={{ display: "block", overflow: "visible" }}
      >
        {value < 1 && arc(1, lineColor)}
        <g style={{ filter: glow || undefined }}>
          {value > 0 && arc(value, progressColor)}
          {this.hasDot && (
            <circle
              cx={radius * Math.cos(end)}
              cy={radius * Math.sin(end)}
              r={2 * dotRadius}
              fill={css(progressColor)}
            />
          )}
        </g>
      </svg>
    );
  }
}

/** Clockwise around the origin. */
function arcOf(radius: number, start: number, sweep: number): string {
  const pointAt = (angle: number) => `${radius * Math.cos(angle)} ${radius * Math.sin(angle)}`;
  // SVG takes the shorter way between two points unless told otherwise, so an arc of more than
  // half a circle needs this flag.
  const isLarge = Number(sweep > Math.PI);
  return `M${pointAt(start)}A${radius} ${radius} 0 ${isLarge} 1 ${pointAt(start + sweep)}`;
}
