import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, type Curve } from "@/toolkit/animation";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";

interface ScaleAniButtonProps {
  label?: string;
  onTap?: () => void;
  enable?: boolean;
  /** Its size while it is pressed. */
  scaleRate: number;
  duration: number;
  curve?: Curve;
  children: ReactNode;
}

const defaultCurve = cubic(0.45, 0.05, 0.55, 0.95);

/** Shrinks while it is pressed. A short tap shows the whole movement too. */
export class ScaleAniButton extends State<ScaleAniButtonProps> {
  private readonly controller = this.own(
    new AnimationController({
      duration: this.props.duration,
    }),
  );
  private isReleased = false;

  protected override initState(): void {
    this.controller.addStatusListener((status) => {
      if (status === "completed" && this.isReleased) void this.controller.reverse();
    });
  }

  private readonly press = (): void => {
    this.isReleased = false;
    void this.controller.forward();
  };

  readonly onTapUp = (): void => {
    this.isReleased = true;
    if (!this.controller.isAnimating) void this.controller.reverse();
  };

  protected build(): ReactNode {
    const { label, onTap, enable = true, scaleRate, curve = defaultCurve, children } = this.props;
    if (!enable) return children;
    return (
      <div
        onPointerDown={this.press}
        onPointerUp={this.onTapUp}
        onPointerCancel={this.onTapUp}
        onPointerLeave={this.onTapUp}
      >
        <Tap label={label} feedback={false} onTap={() => onTap?.()}>
          <Animated
            by={this.controller}
            style={(pressed) => ({ transform: `scale(${1 + (scaleRate - 1) * curve(pressed)})` })}
          >
            {children}
          </Animated>
        </Tap>
      </div>
    );
  }
}
