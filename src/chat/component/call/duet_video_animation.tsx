import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, cubic, curved } from "@/toolkit/animation";
import { Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

interface DuetVideoAnimationProps {
  leftView: ReactNode;
  rightView: ReactNode;
  /** By how much a tile grows or shrinks, as a share of its size. */
  rate: number;
}

/** How often `rate` is added to a tile's size, and by how much of its height both are raised. */
interface TileLayout {
  left: number;
  right: number;
  rise: number;
}

const normalLayout: TileLayout = { left: 0, right: 0, rise: 0 };
const leftLayout: TileLayout = { left: 1, right: -1, rise: 1 };
const rightLayout: TileLayout = { left: -1, right: 1, rise: 1 };

/** Two tiles side by side, of which one can be the bigger. */
export class DuetVideoAnimation extends State<DuetVideoAnimationProps> {
  private from = normalLayout;
  private to = normalLayout;
  private run!: AnimationController;
  private progress!: Animation;

  protected override initState(): void {
    this.run = this.own(new AnimationController({ duration: 400 }));
    this.progress = curved(this.run, cubic(0.32, 0.94, 0.6, 1));
  }

  readonly enlargeLeft = (): void => void this.animateTo(leftLayout);
  readonly enlargeRight = (): void => void this.animateTo(rightLayout);
  readonly restore = (): void => void this.animateTo(normalLayout);

  private async animateTo(layout: TileLayout): Promise<void> {
    this.setState(() => (this.to = layout));
    await this.run.forward({ from: 0 });
    this.from = layout;
  }

  private buildTile(side: "left" | "right", tile: ReactNode): ReactNode {
    const at = (value: number, part: keyof TileLayout) =>
      this.props.rate * (this.from[part] + (this.to[part] - this.from[part]) * value);
    const place = (value: number) => ({
      transformOrigin: `top ${side}`,
      transform: `translateY(${-100 * at(value, "rise")}%) scale(${1 + at(value, side)})`,
    });
    return (
      <Animated by={this.progress} style={place}>
        {tile}
      </Animated>
    );
  }

  protected build(): ReactNode {
    return (
      <Row main="center" cross="end" gap={8}>
        {this.buildTile("left", this.props.leftView)}
        {this.buildTile("right", this.props.rightView)}
      </Row>
    );
  }
}
