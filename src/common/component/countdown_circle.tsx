import type { ReactNode } from "react";
import { ProgressRing } from "@/common/component/progress_ring";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

interface CountdownCircleWidgetProps {
  /** Half the side of the view. The ring has a size of its own. */
  radius?: number;
  milliseconds?: number;
  /** As `performance.now()` counts. With it the ring shows what is left, also after a rest. */
  endsAt?: number | undefined;
  autoCountdown?: boolean;
  enableScaleAnimation?: boolean;
  /** The number from which on the view pops. */
  scaleBeginSecond?: number;
  scaleDuration?: number;
  fontSize?: number;
  passedTimeColor?: number;
  remainTimeColor?: number;
  onCompleted?: () => void;
}

const ringRadius = 30;

/** Scales over one pop: the way there, back to full size, a rest, and the way out. */
function popScale(value: number, small: number, large: number): number {
  const part = (from: number, to: number, begin: number, end: number) =>
    begin + (end - begin) * Curves.easeInOut((value - from) / (to - from));
  if (value <= 0.2) return part(0, 0.2, small, large);
  if (value <= 0.4) return part(0.2, 0.4, large, 1);
  return value <= 0.8 ? 1 : part(0.8, 1, 1, small);
}

const scale = (value: number) => ({ transform: `scale(${value})` });

/** A ring that runs out around the seconds that are left. */
export class CountdownCircleWidget extends State<CountdownCircleWidgetProps> {
  private countdown!: AnimationController;
  private pop!: AnimationController;
  private total = 0;
  private left = 0;

  protected override initState(): void {
    const { milliseconds = 10_000, scaleDuration = 1000, autoCountdown = false } = this.props;
    this.total = Math.ceil(milliseconds / 1000);
    this.left = this.total;
    this.countdown = this.own(new AnimationController({ duration: milliseconds }));
    this.pop = this.own(new AnimationController({ duration: scaleDuration }));
    this.countdown.addListener(() => this.showLeft());
    this.countdown.addStatusListener((status) => {
      if (status === "completed") this.props.onCompleted?.();
    });
    if (autoCountdown) this.run();
  }

  protected override didUpdateWidget({ endsAt }: CountdownCircleWidgetProps): void {
    if (endsAt !== this.props.endsAt) this.run();
  }

  protected override frontChanged(isFront: boolean): void {
    if (isFront && this.props.endsAt !== undefined) this.run();
  }

  private run(): void {
    const { endsAt, autoCountdown, milliseconds = 10_000 } = this.props;
    if (!autoCountdown) return;
    if (endsAt === undefined) return void this.countdown.forward();
    const duration = Math.max(endsAt - performance.now(), 0);
    this.countdown.value = 1 - duration / milliseconds;
    void this.countdown.animateTo(1, { duration });
  }

  private showLeft(): void {
    const { endsAt, milliseconds = 10_000 } = this.props;
    const seconds = endsAt === undefined ? this.total : milliseconds / 1000;
    const left = Math.ceil(seconds * (1 - this.countdown.value));
    if (left === this.left) return;
    this.setState(() => (this.left = left));
    void this.pop.forward({ from: 0 });
  }

  private scaleAt(value: number, small: number, large: number, fromStart: boolean): number {
    const { enableScaleAnimation = false, scaleBeginSecond = 4 } = this.props;
    const pops = enableScaleAnimation && this.left <= scaleBeginSecond;
    const isWaiting = this.left === this.total && !fromStart;
    return pops && !isWaiting && value < 1 ? popScale(value, small, large) : 1;
  }

  protected build(): ReactNode {
    const { radius = 30, fontSize = 30 } = this.props;
    const { passedTimeColor = 0xfffff5c7, remainTimeColor = 0xffffd200 } = this.props;
    return (
      <Stack width={2 * radius} height={2 * radius}>
        <Animated
          by={this.pop}
          className="place-center"
          style={(value) => scale(this.scaleAt(value, 0.9, 1.1, true))}
        >
          <ProgressRing
            by={this.countdown}
            radius={ringRadius}
            strokeWidth={5}
            progressColor={passedTimeColor}
            backgroundColor={remainTimeColor}
          />
        </Animated>
        <Animated
          by={this.pop}
          className="place-center"
          style={(value) => scale(this.scaleAt(value, 0, 1.2, false))}
        >
          <Text size={fontSize} weight={600} color={0xff130c43} family="DINAlternate">
            {this.left}
          </Text>
        </Animated>
      </Stack>
    );
  }
}

/** Lets a view pulse. */
export class BreathAnimation extends State<{ children: ReactNode; duration?: number }> {
  private breath!: AnimationController;

  protected override initState(): void {
    this.breath = this.own(new AnimationController({ duration: this.props.duration ?? 1000 }));
    void this.breath.repeat();
  }

  protected build(): ReactNode {
    return (
      <Box width="fit-content">
        <Animated by={this.breath} style={(value) => scale(popScale(value, 0.9, 1.1))}>
          {this.props.children}
        </Animated>
      </Box>
    );
  }
}
