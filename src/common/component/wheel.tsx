import type { CSSProperties, KeyboardEvent, ReactNode } from "react";
import { type Animation, AnimationController, type Curve, Curves } from "@/toolkit/animation";
import { driveByFinger } from "@/toolkit/finger_value";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import "@/common/component/wheel.css";

const shortestTurn = 200;

interface WheelProps {
  rowHeight: number;
  /** The row in the middle at the start. */
  initialRow: number;
  /** Without it the rows go on without end, in both directions. */
  lastRow?: number | undefined;
  /** What is chosen here, for those who do not see it. */
  label?: string | undefined;
  /** How the chosen row is read out. */
  readOut: (row: number) => string | undefined;
  /** Told of the rows that come to the middle. */
  onChanged?: (row: number) => void;
  onRest?: () => void;
  className?: string;
  style?: CSSProperties;
  /** Draws the rows around the chosen one; `position` is the wheel's place, counted in rows. */
  build: (row: number, position: Animation) => ReactNode;
}

/** Rows that a finger turns, of which the one in the middle is chosen. It has no look of its own. */
export class Wheel extends State<WheelProps> {
  private place!: AnimationController;
  private chosen = this.props.initialRow;
  private moves = false;
  /** Where a turn ends. */
  private target = 0;

  /** The chosen one. */
  get row(): number {
    return this.chosen;
  }

  /** In rows; a fraction while the wheel moves. */
  get position(): number {
    return this.place.value;
  }

  get isMoving(): boolean {
    return this.moves;
  }

  turnTo(position: number, curve: Curve = Curves.easeOut): void {
    this.target = this.inRange(position);
    void this.untilRest(this.place.animateTo(this.target, { duration: shortestTurn, curve }));
  }

  protected override initState(): void {
    const bounds = { lowerBound: -Infinity, upperBound: Infinity };
    this.place = this.own(new AnimationController({ value: this.chosen, ...bounds }));
    this.place.addListener(() => this.moved());
  }

  private moved(): void {
    const row = Math.round(this.position);
    if (row === this.chosen) return;
    if (platform.isIOS) platform.haptic("selection");
    this.setState(() => (this.chosen = row));
    this.props.onChanged?.(row);
  }

  private async untilRest(motion: Promise<void>): Promise<void> {
    this.moves = true;
    await motion;
    this.rest();
  }

  private rest(): void {
    this.moves = false;
    if (this.mounted) this.props.onRest?.();
  }

  /** Whoever taps a button while the wheel still turns means the row that it is bound for. */
  private arrive(): void {
    if (!this.place.isAnimating) return;
    this.place.value = this.target;
    this.rest();
  }

  private readonly inRange = (position: number): number => {
    const { lastRow } = this.props;
    return lastRow === undefined ? position : Math.min(Math.max(position, 0), lastRow);
  };

  private readonly attach = (element: HTMLDivElement) => {
    const { rowHeight } = this.props;
    const stopDrags = driveByFinger(element, this.place, {
      axis: "y",
      pixels: () => -rowHeight,
      limit: this.inRange,
      accepts: () => {
        if (this.moves) this.settle(0);
        return true;
      },
      onStart: () => {
        this.moves = true;
        this.place.stop();
      },
      onEnd: (velocity) => this.settle(velocity * rowHeight),
    });
    const arrive = ({ target, defaultPrevented }: Event) => {
      // A mouse that lets go beside the wheel clicks there, too.
      if (!defaultPrevented && !element.contains(target as Node)) this.arrive();
    };
    window.addEventListener("click", arrive, true);
    return () => {
      window.removeEventListener("click", arrive, true);
      stopDrags();
    };
  };

  /** Turns on to the row that is nearest to where the wheel would come to rest. */
  private settle(velocity: number): void {
    const { distance, duration } = flingOf(velocity);
    const from = this.position;
    this.target = this.inRange(Math.round(from + distance / this.props.rowHeight));
    const motion = flingMotion(from, this.target, Math.max(duration, shortestTurn));
    void this.untilRest(this.place.animateWith(motion, this.target));
  }

  private readonly pressKey = (event: KeyboardEvent) => {
    if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
    event.preventDefault();
    this.turnTo(this.chosen + (event.key === "ArrowUp" ? -1 : 1));
  };

  protected build(): ReactNode {
    const { label, readOut, className = "", style, build } = this.props;
    return (
      <div
        ref={this.attach}
        className={`wheel ${className}`}
        style={style}
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuetext={readOut(this.chosen)}
        onKeyDown={this.pressKey}
      >
        {build(this.chosen, this.place)}
      </div>
    );
  }
}
