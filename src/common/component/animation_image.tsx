import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { afterFrame } from "@/toolkit/frame";
import { Image } from "@/toolkit/image";
import { Stack } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

interface AnimationImageProps {
  /** The frames, in order. */
  imagesPath: readonly string[];
  /** How long a frame stays. */
  interval: number;
  staticImagePath: string;
  width?: number;
  height?: number;
  isAnimating?: boolean;
  blend?: number;
}

/** A few pictures shown in turn, or a still one. */
export class AnimationImage extends SafeState<AnimationImageProps> {
  private index = 0;
  private isAnimating = false;
  private timer: Timer | undefined;

  protected override initState(): void {
    super.initState();
    this.isAnimating = this.props.isAnimating ?? false;
    if (this.isAnimating) afterFrame(() => this.mounted && this.isAnimating && this.run());
  }

  startAnimation(): void {
    if (this.isAnimating) return;
    this.setState(() => (this.isAnimating = true));
    this.run();
  }

  stopAnimation(): void {
    if (!this.isAnimating) return;
    this.timer?.cancel();
    this.setState(() => (this.isAnimating = false));
  }

  private run(): void {
    this.timer?.cancel();
    this.timer = this.own(
      Timer.periodic(this.props.interval, () =>
        this.setState(() => (this.index = (this.index + 1) % this.props.imagesPath.length)),
      ),
    );
  }

  protected build(): ReactNode {
    const { imagesPath, staticImagePath, width, height, blend } = this.props;
    const shown = this.isAnimating ? imagesPath[this.index] : staticImagePath;
    // All are there from the start, or a frame would flicker when it shows for the first time.
    return (
      <Stack width={width} height={height}>
        {[...new Set([staticImagePath, ...imagesPath])].map((name) => (
          <Image
            key={name}
            name={name}
            width={width}
            height={height}
            fit="cover"
            tint={blend}
            opacity={name === shown ? 1 : 0}
            {...(name !== staticImagePath && { left: 0, top: 0 })}
          />
        ))}
      </Stack>
    );
  }
}
