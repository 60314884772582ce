import type { ReactNode } from "react";
import { Wheel } from "@/common/component/wheel";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { type Animation, Curves } from "@/toolkit/animation";
import { Hairline } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import "@/common/component/wheel_view.css";

const shownRows = 5;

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
  private readonly wheel = new ViewKey<Wheel>();
  private readonly rowHeight = this.props.height / shownRows;
  private reported: string | undefined;

  /** Turns the wheel to an offset that another wheel has reported. */
  scroll2Offset(offset: number): void {
    const wheel = this.wheel.state;
    const position = offset / this.rowHeight;
    if (wheel && !wheel.isMoving && position !== wheel.position) {
      wheel.turnTo(position, Curves.linear);
    }
  }

  protected override initState(): void {
    this.own(Timer.once(0, this.report));
  }

  protected override didUpdateWidget(): void {
    this.own(Timer.once(0, this.report));
  }

  private readonly report = (): void => {
    const wheel = this.wheel.state;
    if (!wheel || wheel.isMoving) return;
    const index = this.indexOf(wheel.row);
    const value = this.props.data[index];
    if (value === undefined || value === this.reported) return;
    this.reported = value;
    this.props.onSelect?.(value, index, wheel.position * this.rowHeight);
  };

  private indexOf(row: number): number {
    const { length } = this.props.data;
    return this.props.loop === false ? row : ((row % length) + length) % length;
  }

  protected build(): ReactNode {
    const { data, jump2Index = 2, loop = true, height, fontSize = 32, label } = this.props;
    const { readOut = (index: number) => data[index] } = this.props;
    return (
      <Wheel
        viewKey={this.wheel}
        className="text-wheel"
        style={{ height, fontSize }}
        rowHeight={this.rowHeight}
        initialRow={jump2Index}
        lastRow={loop ? undefined : data.length - 1}
        label={label}
        readOut={(row) => readOut(this.indexOf(row))}
        onRest={this.report}
        build={(row, position) => this.buildContent(row, position)}
      />
    );
  }

  private buildContent(chosen: number, position: Animation): ReactNode {
    const { showDivider, wrapGradient = true } = this.props;
    return (
      <>
        {this.buildRows(chosen, position)}
        {showDivider && [2, 3].map((row) => <RowDivider key={row} top={row * this.rowHeight} />)}
        {this.buildUnit(chosen)}
        {wrapGradient && <div className="fill veil" />}
      </>
    );
  }

  private buildRows(chosen: number, position: Animation): ReactNode {
    const { data, height, perspective = 0.004, diameterRatio = 1.35 } = this.props;
    const radius = (height * diameterRatio) / 2;
    const rowAngle = (2 * Math.asin(Math.min(1 / diameterRatio, 1))) / shownRows;
    const rows: ReactNode[] = [];
    for (let row = chosen - 3; row <= chosen + 3; row++) {
      const text = data[this.indexOf(row)];
      if (text === undefined) continue;
      const turn = (place: number) => {
        const angle = (place - row) * rowAngle;
        const lean = `translateZ(${-radius}px) rotateX(${angle}rad) translateZ(${radius}px)`;
        return { transform: `perspective(${1 / perspective}px) ${lean}` };
      };
      rows.push(
        <Animated key={row} by={position} className="row" style={turn}>
          {text}
        </Animated>,
      );
    }
    return rows;
  }

  private buildUnit(chosen: number): ReactNode {
    const { data, textRight } = this.props;
    if (textRight === undefined) return null;
    const digits = data[this.indexOf(chosen)]?.length ?? 0;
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
export function RowDivider({ top }: { top: number }) {
  return <Hairline left={0} right={0} top={top} color={0x33979797} />;
}
