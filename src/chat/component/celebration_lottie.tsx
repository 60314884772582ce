import type { ReactNode } from "react";
import { AnimationController } from "@/toolkit/animation";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";

interface CelebrationLottieProps {
  name: string;
  change: (text: string) => string;
  pictures: string;
  /** Told how far the animation has come, up to 1; at once of all when there is none to play. */
  onProgress?: (value: number) => void;
}

/** Comes in once; then its second half goes on and on. */
export class CelebrationLottie extends State<CelebrationLottieProps> {
  private controller!: AnimationController;

  protected override initState(): void {
    this.controller = this.own(new AnimationController());
    this.controller.addListener(() => this.props.onProgress?.(this.controller.value));
    this.controller.addStatusListener((status) => {
      if (status === "completed") void this.controller.forward({ from: 0.5 });
    });
  }

  private play(duration: number): void {
    this.controller.duration = duration;
    void this.controller.forward();
  }

  protected build(): ReactNode {
    const { name, change, pictures } = this.props;
    return (
      <Lottie
        name={name}
        change={change}
        pictures={pictures}
        controller={this.controller}
        height="100%"
        onLoaded={(duration) => this.play(duration)}
        onFailed={() => this.props.onProgress?.(1)}
      />
    );
  }
}
