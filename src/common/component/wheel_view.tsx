import type { KeyboardEvent, ReactNode } from "react";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import { flingMotion, flingOf } from "@/toolkit/fling";
import { Box } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import "@/common/component/wheel_view.css";

const shownRows = 5;
const shortestTurn = 200;

interface WheelViewProps {
  data: readonly string[];
  /** The item in the middle at the start. */
  jump2Index?: number;
  height: number;
  fontSize?: number;
  /** Told of the chosen item at the start, and whenever the wheel has come to rest on another. */
  onSelect?: (value: string, index: number, offset: number) => void;
  perspective?: number;
  /** The wheel's diameter as a multiple of its height. */
  diameterRatio?: number;
  /** Whether the items repeat without end. */
  loop?: boolean;
  showDivider?: boolean;
  /** The unit beside the chosen item. */
  textRight?: string;
  /** Whether the rows fade out towards the edges. */
  wrapGradient?: boolean;
  /** What is chosen here, for those who do not see it. */
  label?: string;
  /** How an item is read out, where its text does not say it. */
  readOut?: (index: number) => string;
}

/** Texts on a wheel, of which the one in the middle is chosen. */
export class WheelView extends State<WheelViewProps> {
  private rowHeight = 0;
  /** How far the wheel is turned, in pixels. */
  private position!: AnimationController;
  private row = 0;
  private isScrolling = false;
  private reported: string | undefined;

  /** Turns the wheel to an offset that another wheel has reported. */
  scroll2Offset(offset: number): void {
    if (this.isScrolling || offset === this.position.value) return;
    void this.untilRest(this.position.animateTo(offset, { duration: 200 }));
  }

  protected override initState(): void {
    const { height, jump2Index = 2 } = this.props;
    this.rowHeight = height / shownRows;
    this.row = jump2Index;
    this.position = this.own(
      new AnimationController({
        value: jump2Index * this.rowHeight,
        lowerBound: -Infinity,
        upperBound: Infinity,
      }),
    );
    this.position.addListener(() => this.moved());
    setTimeout(() => this.report());
  }

  protected override didUpdateWidget(): void {
    setTimeout(() => this.report());
  }

  private moved(): void {
    const row = Math.round(this.position.value / this.rowHeight);
    if (row === this.row) return;
    if (platform.isIOS) platform.haptic("selection");
    this.setState(() => (this.row = row));
  }

  private report(): void {
    const index = this.indexOf(this.row);
    const value = this.props.data[index];
    if (!this.mounted || this.isScrolling || value === undefined || value === this.reported) return;
    this.reported = value;
    this.props.onSelect?.(value, index, this.position.value);
  }

  private async untilRest(motion: Promise<void>): Promise<void> {
    this.isScrolling = true;
    await motion;
    this.isScrolling = false;
    this.report();
  }

  private indexOf(row: number): number {
    const { length } = this.props.data;
    return this.props.loop === false ? row : ((row % length) + length) % length;
  }

  private inRange(offset: number): number {
    const { data, loop = true } = this.props;
    return loop ? offset : Math.min(Math.max(offset, 0), (data.length - 1) * this.rowHeight);
  }

  private readonly attach = (element: HTMLDivElement) =>
    recogniseDrags(element, {
      axis: "y",
      accepts: () => {
        if (this.isScrolling) this.turnBy(0);
        return true;
      },
      onStart: () => {
        this.isScrolling = true;
        this.position.stop();
      },
      onUpdate: (delta) => (this.position.value = this.inRange(this.position.value - delta)),
      onEnd: (velocity) => {
        const { distance, duration } = flingOf(-velocity);
        this.turnBy(distance, duration);
      },
    });

  /** Turns the wheel on to the row that is nearest to where it would come to rest. */
  private turnBy(distance: number, duration = 0): void {
    const { value } = this.position;
    const row = Math.round((value + distance) / this.rowHeight);
    const target = this.inRange(row * this.rowHeight);
    const motion = flingMotion(value, target, Math.max(duration, shortestTurn));
    void this.untilRest(this.position.animateWith(motion, target));
  }

  private readonly pressKey = (event: KeyboardEvent) => {
    if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
    event.preventDefault();
    this.turnBy(event.key === "ArrowUp" ? -this.rowHeight : this.rowHeight);
  };

  protected build(): ReactNode {
    const { data, height, fontSize = 32, showDivider, wrapGradient = true } = this.props;
    const { label, readOut } = this.props;
    const index = this.indexOf(this.row);
    return (
      <div
        ref={this.attach}
        className="wheel"
        style={{ height, fontSize }}
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuetext={readOut ? readOut(index) : data[index]}
        onKeyDown={this.pressKey}
      >
        {this.buildRows()}
        {showDivider && [2, 3].map((row) => <Hairline key={row} top={row * this.rowHeight} />)}
        {this.buildUnit()}
        {wrapGradient && <div className="fill veil" />}
      </div>
    );
  }

  private buildRows(): ReactNode {
    const { data, height, perspective = 0.004, diameterRatio = 1.35 } = this.props;
    const radius = (height * diameterRatio) / 2;
    const edge = Math.asin(Math.min(1 / diameterRatio, 1));
    const rows: ReactNode[] = [];
    for (let row = this.row - 3; row <= this.row + 3; row++) {
      const text = data[this.indexOf(row)];
      if (text === undefined) continue;
      const turn = (offset: number) => {
        const angle = ((offset - row * this.rowHeight) / height) * 2 * edge;
        const lean = `translateZ(${-radius}px) rotateX(${angle}rad) translateZ(${radius}px)`;
        return { transform: `perspective(${1 / perspective}px) ${lean}` };
      };
      rows.push(
        <Animated key={row} by={this.position} className="row" style={turn}>
          {text}
        </Animated>,
      );
    }
    return rows;
  }

  private buildUnit(): ReactNode {
    const { data, textRight } = this.props;
    if (textRight === undefined) return null;
    const digits = data[this.indexOf(this.row)]?.length ?? 0;
    return (
      <div
        className="row"
        style={{ paddingLeft: `calc(${digits}ch + 16px)`, paddingTop: 12, pointerEvents: "none" }}
      >
        <Text size={12} weight={QZFonts.medium} color={0x7f202020}>
          {textRight}
        </Text>
      </div>
    );
  }
}

/** Marks off the chosen row. */
export function Hairline({ top }: { top: number }) {
  return <Box left={0} right={0} top={top} height={0.5} color={0x33979797} />;
}
