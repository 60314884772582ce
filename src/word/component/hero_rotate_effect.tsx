import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

interface HeroRotateEffectProps {
  builder: (index: number) => ReactNode;
  /** The card to show. Without it the effect counts its cards itself. */
  index?: number;
}

const curve = cubic(0.32, 0.94, 0.6, 1);

/** 0 is in place, 1 beyond the right edge, -1 beyond the left one. */
const placed = (place: number) => ({
  transform: `scale(${1 - 0.2 * Math.abs(place)}) translateX(${130 * place}%) rotate(${20 * place}deg)`,
});

/** Shows one card, and swaps it for the next one when it is asked to. */
export class HeroRotateEffect extends State<HeroRotateEffectProps> {
  private readonly swap = this.own(new AnimationController({ duration: 400 }));
  private count = 0;

  /** Does nothing while the next card is on its way. */
  startRotate(): void {
    if (this.swap.status !== "dismissed") return;
    void this.swap.forward().then(() => {
      // Until its owner has come to it, the next card only stands in place.
      if (this.props.index === undefined) this.showNext();
    });
    this.setState();
  }

  private showNext(): void {
    this.count++;
    this.swap.reset();
    this.setState();
  }

  protected override didUpdateWidget({ index }: HeroRotateEffectProps): void {
    if (index !== this.props.index) this.swap.reset();
  }

  protected build(): ReactNode {
    const { builder, index = this.count } = this.props;
    return (
      <Stack>
        <Animated key={index} by={this.swap} style={(value) => placed(-curve(value))}>
          {builder(index)}
        </Animated>
        {this.swap.status !== "dismissed" && (
          <Animated by={this.swap} className="fill" style={(value) => placed(1 - curve(value))}>
            {builder(index + 1)}
          </Animated>
        )}
      </Stack>
    );
  }
}
