import type { CSSProperties, KeyboardEvent, ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { css } from "@/toolkit/color";
import { recogniseDrags } from "@/toolkit/drag";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";

const rowHeight = 32;
const radius = 118;
const rowAngle = rowHeight / radius;
/** How many rows can be seen above the middle one, and below it. */
const reach = 5;
const shortestTurn = 200;

interface DateWheelProps {
  /** The row in the middle at the start; there is no first and no last one. */
  initialRow: number;
  textOf: (row: number) => string;
  colorOf: (row: number) => number;
  /** What is chosen here, for those who do not see it. */
  label: string;
  /** The width of the longest text. */
  labelWidth: number;
  /** Told of the rows that come to the middle. */
  onChanged: (row: number) => void;
  onRest: () => void;
}

/** One of the wheels that together show a date. */
export class DateWheel extends State<DateWheelProps> {
  /** How far the wheel is turned, in rows. */
  private position!: AnimationController;
  private row = this.props.initialRow;
  private moves = false;

  get isMoving(): boolean {
    return this.moves;
  }

  turnBy(rows: number): void {
    const options = { duration: shortestTurn, curve: Curves.easeOut };
    void this.untilRest(this.position.animateTo(this.row + rows, options));
  }

  protected override initState(): void {
    this.position = this.own(
      new AnimationController({
        value: this.row,
        lowerBound: -Infinity,
        upperBound: Infinity,
      }),
    );
    this.position.addListener(() => this.moved());
  }

  private moved(): void {
    const row = Math.round(this.position.value);
    if (row === this.row) return;
    if (platform.isIOS) platform.haptic("selection");
    this.setState(() => (this.row = row));
    this.props.onChanged(row);
  }

  private async untilRest(motion: Promise<void>): Promise<void> {
    this.moves = true;
    await motion;
    this.moves = false;
    if (this.mounted) this.props.onRest();
  }

  private readonly attach = (element: HTMLDivElement) =>
    recogniseDrags(element, {
      axis: "y",
      accepts: () => {
        if (this.moves) this.settle(0);
        return true;
      },
      onStart: () => {
        this.moves = true;
        this.position.stop();
      },
      onUpdate: (delta) => (this.position.value -= delta / rowHeight),
      onEnd: (velocity) => this.settle(-velocity),
    });

  /** Turns on to the row that is nearest to where the wheel would come to rest. */
  private settle(velocity: number): void {
    const { distance, duration } = flingOf(velocity);
    const from = this.position.value;
    const target = Math.round(from + distance / rowHeight);
    const motion = flingMotion(from, target, Math.max(duration, shortestTurn));
    void this.untilRest(this.position.animateWith(motion, target));
  }

  private readonly pressKey = (event: KeyboardEvent) => {
    if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
    event.preventDefault();
    this.turnBy(event.key === "ArrowUp" ? -1 : 1);
  };

  protected build(): ReactNode {
    const { label, labelWidth, textOf } = this.props;
    const turn = (position: number) => ({
      transform: `translateZ(${-radius}px) rotateX(${position * rowAngle}rad)`,
    });
    return (
      <div
        ref={this.attach}
        className="date-wheel"
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuetext={textOf(this.row)}
        style={{ "--label-width": labelWidth } as CSSProperties}
        onKeyDown={this.pressKey}
      >
        <Animated by={this.position} className="drum" style={turn}>
          {this.buildRows()}
        </Animated>
        <div className="fill veil" />
      </div>
    );
  }

  private buildRows(): ReactNode {
    const { textOf, colorOf } = this.props;
    const rows = Array.from({ length: 2 * reach + 1 }, (_, index) => this.row - reach + index);
    return rows.map((row) => (
      <div
        key={row}
        style={{ transform: `rotateX(${-row * rowAngle}rad) translateZ(${radius}px)` }}
      >
        <div
          className={row === this.row ? "label chosen" : "label"}
          style={{ color: css(colorOf(row)) }}
        >
          {textOf(row)}
        </div>
      </div>
    ));
  }
}
