import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, springMotion } from "@/toolkit/animation";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { PlanProgressBar, ringShare } from "@/word/component/plan_progress_bar";

const sizes = {
  normal: { width: 190, ringHeight: 172, line: 8, top: 40, label: 14, days: 80, pill: 76 },
  small: { width: 154, ringHeight: 136, line: 6, top: 30, label: 12, days: 68, pill: 72 },
  low: { width: 112, ringHeight: 98, line: 5, top: 20, label: 11, days: 46, pill: 68 },
};

/** Which sizes a screen has room for. */
export function sizeFor({ height }: { height: number }): keyof typeof sizes {
  if (height > 667) return "normal";
  return height < 620 ? "low" : "small";
}

const spring = { mass: 1, stiffness: 299.62, damping: 21.79, velocity: 0 };
const growth = springMotion({ ...spring, from: 0, to: 1 });
const shrinking = cubic(0.66, 0, 0.34, 1);

interface PlanFinishDaysProps {
  /** How much of the book is done, from 0 to 1. */
  share: number;
  days: number;
  /** Whether today is counted in before the learner's eyes. */
  isNew: boolean;
  pillText: string | undefined;
  onPillTap?: (() => void) | undefined;
  /** Told when the ring is full, as today is counted in. */
  onFilled: () => void;
}

/** The days on which the learner has kept to the plan, in a ring that fills on `start`. */
export class PlanFinishDays extends SafeState<PlanFinishDaysProps> {
  private ring: AnimationController | undefined;
  private shrink!: AnimationController;
  private grow!: AnimationController;
  private isCounted = !this.props.isNew || this.props.share === 0;

  protected override initState(): void {
    super.initState();
    this.shrink = this.own(new AnimationController({ duration: 150 }));
    this.grow = this.own(new AnimationController({ duration: 610, value: Number(this.isCounted) }));
  }

  async start(): Promise<void> {
    await this.ring?.forward();
    if (this.isCounted) return;
    this.props.onFilled();
    await this.shrink.forward();
    this.setState(() => (this.isCounted = true));
    await this.grow.forward();
  }

  protected build(): ReactNode {
    const { share, days, pillText, onPillTap } = this.props;
    const { width, ringHeight, line, top, label, pill, ...size } =
      sizes[sizeFor(this.context.screen)];
    return (
      <Stack width={width} height={ringHeight + 26}>
        <Box left={0} top={10}>
          <PlanProgressBar
            width={width}
            height={ringHeight}
            lineColor={0x80ffffff}
            progressColor={yellow}
            lineWidth={line}
            dotRadius={5.2}
            progress={ringShare(share)}
            onAnimationReady={(ring) => (this.ring = ring)}
          />
        </Box>
        <Column left={0} right={0} top={top} gap={12}>
          <Text size={label} color={0x80ffffff}>
            坚持天数
          </Text>
          <Animated
            key={String(this.isCounted)}
            by={this.isCounted ? this.grow : this.shrink}
            style={this.isCounted ? grown : shrunk}
          >
            <Text size={size.days} color={yellow} family="DINCondensed" lineHeight={1}>
              {this.isCounted ? days : days - 1}
            </Text>
          </Animated>
        </Column>
        <Row left={0} right={0} bottom={5} main="center">
          <Tap width={pill} height={22} radius={11} color={yellow} onTap={onPillTap}>
            <Box height="100%" padding={{ horizontal: 6 }} align="center">
              <Text size={12} weight={QZFonts.medium} color={0xff000000} maxLines={1}>
                {pillText}
              </Text>
            </Box>
          </Tap>
        </Row>
      </Stack>
    );
  }
}

const grown = (value: number) => ({ transform: `scale(${growth(value * 1000).value})` });
const shrunk = (value: number) => ({ transform: `scale(${1 - shrinking(value)})` });
