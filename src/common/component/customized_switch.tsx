import { createRef, type CSSProperties, type ReactNode } from "react";
import { blue, light, pale } from "@/common/constant/colors";
import { type Animation, AnimationController, curved, Curves } from "@/toolkit/animation";
import { css } from "@/toolkit/color";
import { driveByFinger } from "@/toolkit/finger_value";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";

const boxWidth = 48;
const boxHeight = 24;
const thumbRadius = 9;
const pressedExtension = 4;
const sideShift = 1;

interface CustomizedSwitchProps {
  value: boolean;
  /** Gets the wished value. The switch moves when it is built with that value. */
  onChanged?: ((value: boolean) => void) | undefined;
  width?: number;
  height?: number;
  activeThumbColor?: number;
  inactiveThumbColor?: number;
  activeTrackColor?: number;
  inactiveTrackColor?: number;
  /** What it switches, where no text beside it says so. */
  label?: string | undefined;
}

export class CustomizedSwitch extends State<CustomizedSwitchProps> {
  private readonly thumb = createRef<HTMLDivElement>();
  /** From 0 (off) to 1 (on). */
  private position!: AnimationController;
  private pressing!: AnimationController;
  private easedPosition!: Animation;
  private easedPressing!: Animation;
  /** What the thumb follows: the bare position under a finger, else the eased one. */
  private shownPosition!: Animation;

  protected override initState(): void {
    const value = this.props.value ? 1 : 0;
    this.position = this.own(new AnimationController({ duration: 200, value }));
    this.pressing = this.own(new AnimationController({ duration: 300 }));
    this.easedPosition = curved(this.position, Curves.ease, (way) => 1 - Curves.ease(1 - way));
    this.easedPressing = curved(this.pressing, Curves.ease);
    this.shownPosition = this.easedPosition;
    this.position.addListener(this.draw);
    this.pressing.addListener(this.draw);
    this.position.addStatusListener(() => this.reportDrag());
  }

  protected override didUpdateWidget(old: CustomizedSwitchProps): void {
    if (old.value === this.props.value) return;
    this.shownPosition = this.easedPosition;
    this.returnToValue();
  }

  private get travel(): number {
    const { width = boxWidth, height = boxHeight } = this.props;
    return width - height;
  }

  private returnToValue(): void {
    void (this.props.value ? this.position.forward() : this.position.reverse());
  }

  /** Only a drag brings the thumb to an end that is not that of the value. */
  private reportDrag(): void {
    const { status } = this.position;
    if (status !== "completed" && status !== "dismissed") return;
    const wished = status === "completed";
    if (wished !== this.props.value) this.props.onChanged?.(wished);
  }

  private readonly press = (): void => {
    if (this.props.onChanged) void this.pressing.forward();
  };

  private readonly release = (): void => {
    void this.pressing.reverse();
  };

  private readonly followDrags = (element: HTMLDivElement | null) => {
    if (!element) return;
    element.style.touchAction = "pan-y";
    return driveByFinger(element, this.position, {
      axis: "x",
      pixels: () => this.travel,
      accepts: () => this.props.onChanged !== undefined,
      onStart: () => (this.shownPosition = this.position),
      onEnd: () => void this.endDrag(),
    });
  };

  private async endDrag(): Promise<void> {
    await (this.position.value >= 0.5 ? this.position.forward() : this.position.reverse());
    // The owner may have refused the change.
    this.returnToValue();
  }

  private readonly draw = (): void => {
    Object.assign(this.thumb.current?.style ?? {}, this.thumbStyle());
  };

  private thumbStyle(): CSSProperties {
    const { value, height = boxHeight } = this.props;
    const extension = pressedExtension * this.easedPressing.value;
    const way = (this.travel - extension) * this.shownPosition.value;
    const left = height / 2 - thumbRadius + way + (value ? -sideShift : sideShift);
    return { left: `${left}px`, width: `${2 * thumbRadius + extension}px` };
  }

  protected build(): ReactNode {
    const { value, onChanged, label, width = boxWidth, height = boxHeight } = this.props;
    const { activeThumbColor = 0xffffffff, inactiveThumbColor = light } = this.props;
    const { activeTrackColor = blue, inactiveTrackColor = pale } = this.props;
    return (
      <div
        style={{ width: boxWidth, height: boxHeight }}
        onPointerDown={this.press}
        onPointerUp={this.release}
        onPointerCancel={this.release}
        onPointerLeave={this.release}
      >
        <Tap
          ref={this.followDrags}
          role="switch"
          label={label}
          selected={value}
          feedback={false}
          height={boxHeight}
          radius={boxHeight / 2}
          onTap={onChanged && (() => onChanged(!value))}
        >
          <Box height="100%" align="center">
            <Stack
              width={width}
              height={height}
              radius={height / 2}
              color={value ? activeTrackColor : inactiveTrackColor}
            >
              {this.buildThumb(value ? activeThumbColor : inactiveThumbColor)}
            </Stack>
          </Box>
        </Tap>
      </div>
    );
  }

  private buildThumb(color: number): ReactNode {
    const { height = boxHeight } = this.props;
    return (
      <div
        ref={this.thumb}
        style={{
          position: "absolute",
          top: height / 2 - thumbRadius,
          height: 2 * thumbRadius,
          borderRadius: thumbRadius,
          backgroundColor: css(color),
          ...this.thumbStyle(),
        }}
      />
    );
  }
}
