import type { CSSProperties, ReactNode } from "react";
import { playAssetsSound } from "@/common/util/audio_player";
import { Alog } from "@/packages/zr_alog/alog";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

interface DuetCountDownMaskProps {
  /** From the top of the mask to the number. */
  offset?: number;
  countdownSize?: number;
  /** Whether each number grows and fades. */
  useAnim?: boolean;
  textColor?: number;
}

const tag = "count down";
const second = 1000;

const maskStyle: CSSProperties = {
  display: "flex",
  justifyContent: "center",
  pointerEvents: "none",
  textShadow: "0 5px 10px rgb(0 0 0 / 49%)",
};

const growAndFade = (value: number) => {
  const left = (1 - value) ** 2;
  return { transform: `scale(${2 - left})`, opacity: left };
};

/** Counts 3, 2, 1 over what lies below. */
export class DuetCountDownMask extends State<DuetCountDownMaskProps> {
  private number: number | undefined;
  private counts = 0;
  private step!: AnimationController;

  protected override initState(): void {
    this.step = this.own(new AnimationController({ duration: second }));
  }

  /** Ends with the count, also when the view goes before. */
  async startCountDown(): Promise<void> {
    const count = ++this.counts;
    for (const number of [3, 2, 1]) {
      void Alog.info(tag, `count:${number}`);
      if (!this.mounted) return;
      this.show(number);
      // The animation's own end never comes once the view has gone.
      await wait(second);
      if (count !== this.counts) return;
    }
    this.setState(() => (this.number = undefined));
  }

  /** Ends the count, as a new one does. */
  stop(): void {
    this.counts++;
    this.setState(() => (this.number = undefined));
  }

  private show(number: number): void {
    this.setState(() => (this.number = number));
    playAssetsSound("hero_count_down.mp3").catch(
      (error: unknown) => void Alog.error(tag, textOf(error)),
    );
    if (this.props.useAnim ?? true) void this.step.forward({ from: 0 });
  }

  protected build(): ReactNode {
    if (this.number === undefined) return null;
    const { offset = 0, countdownSize = 90, textColor = 0xffffffff } = this.props;
    return (
      <div style={{ ...maskStyle, paddingTop: offset }}>
        <Animated by={this.step} style={growAndFade}>
          <Text size={countdownSize} weight={400} color={textColor}>
            {this.number}
          </Text>
        </Animated>
      </div>
    );
  }
}
