/*
 * Shows the whole seconds left until a deadline and rebuilds itself as each second passes. No
 * count is stored: `left` is read from the clock at every build, so a late timer can't add up to
 * an error.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

/** Counts the seconds until `endsAt`, a time as `performance.now()` counts. */
export class CountingDownText extends State<{ endsAt: number }> {
  private step: Timer | undefined;

  protected override initState(): void {
    this.planStep();
  }

  protected override didUpdateWidget(): void {
    this.planStep();
  }

  /**
   * Back in front, the text is brought up to date at once instead of at the next timer.
   */
  protected override frontChanged(isFront: boolean): void {
    if (isFront) this.setState(() => this.planStep());
  }

  private get left(): number {
    return Math.max(this.props.endsAt - performance.now(), 0);
  }

  /** Just after the next full second. */
  private planStep(): void {
    // Cancelling first keeps a single chain of timers, though updates and returns to the front
    // also plan steps.
    this.step?.cancel();
    if (this.left === 0) return;
    const step = () => this.setState(() => this.planStep());
    // With 4300 ms left the text says 4; the timer waits 301 ms, and 3999 ms then give 3. Without
    // the extra millisecond it could fire on the boundary and show 4 again.
    this.step = this.own(Timer.once((this.left % 1000) + 1, step));
  }

  protected build(): ReactNode {
    return (
      <div style={{ textShadow: "0 4px 2px #4b1fb4, 0 2px 0 #7a3cf0" }}>
        <Row gap={6} cross="baseline">
          <Text size={28} color={white} family="DINAlternate">
            {Math.floor(this.left / 1000)}
          </Text>
          <Text size={26} weight={700} color={white}>
            秒
          </Text>
        </Row>
      </div>
    );
  }
}
