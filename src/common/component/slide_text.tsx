import type { ReactNode } from "react";
import { slidingCurve, SlidingPair } from "@/common/component/sliding_pair";
import { AnimationController, curved } from "@/toolkit/animation";
import { afterFrame } from "@/toolkit/frame";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

const pause = 3000;

/** Shows its views one after the other, each sliding up into place. */
export class SlideText extends State<{ data: readonly ReactNode[] }> {
  data: ReactNode[] = [];
  private current = 0;
  private leaving = 0;
  private animation!: AnimationController;
  private timer: Timer | undefined;

  protected override initState(): void {
    this.data = [...this.props.data];
    this.animation = this.own(new AnimationController({ duration: 400, value: 1 }));
    afterFrame(() => {
      if (this.mounted) this.startTimer();
    });
  }

  /** The view becomes the next one. */
  insertSlideWidget(view: ReactNode): void {
    void this.data.splice(this.current + 1, 0, view);
  }

  /** Puts the view in the first place and shows the one at `index` at once. */
  replaceSlideWidget(view: ReactNode, index: number): void {
    this.setState(() => (this.data[0] = view));
    const { length } = this.data;
    this.current = (index - 1 + length) % length;
    this.slide();
    this.startTimer();
  }

  private startTimer(): void {
    this.timer?.cancel();
    this.timer = this.own(Timer.periodic(pause, () => this.slide()));
  }

  private slide(): void {
    if (!this.mounted || this.data.length === 0) return;
    this.setState(() => {
      this.leaving = this.current;
      this.current = (this.current + 1) % this.data.length;
    });
    void this.animation.forward({ from: 0 });
  }

  protected build(): ReactNode {
    if (this.data.length === 0) return null;
    return (
      <SlidingPair
        by={curved(this.animation, slidingCurve)}
        direction="up"
        height={28}
        old={this.data[this.leaving]}
        current={this.data[this.current]}
      />
    );
  }
}
