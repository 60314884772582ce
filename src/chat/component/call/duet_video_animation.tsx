import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, cubic, curved } from "@/toolkit/animation";
import { Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

type Side = "left" | "right";

interface DuetVideoAnimationProps {
  leftView: ReactNode;
  rightView: ReactNode;
  /** None while both are equal. */
  bigger: Side | undefined;
  /** By how much a tile grows or shrinks, as a share of its size. */
  rate: number;
}

/** How often `rate` is added to a tile's size, and by how much of its height both are raised. */
interface TileLayout {
  left: number;
  right: number;
  rise: number;
}

const layouts: Record<Side, TileLayout> = {
  left: { left: 1, right: -1, rise: 1 },
  right: { left: -1, right: 1, rise: 1 },
};

const layoutFor = (bigger: Side | undefined) =>
  bigger ? layouts[bigger] : { left: 0, right: 0, rise: 0 };

/** Two tiles side by side, of which one can be the bigger. */
export class DuetVideoAnimation extends State<DuetVideoAnimationProps> {
  /** The last layout that was reached. */
  private from!: TileLayout;
  private run!: AnimationController;
  private progress!: Animation;

  protected override initState(): void {
    this.from = layoutFor(this.props.bigger);
    this.run = this.own(new AnimationController({ duration: 400 }));
    this.progress = curved(this.run, cubic(0.32, 0.94, 0.6, 1));
  }

  protected override didUpdateWidget({ bigger }: DuetVideoAnimationProps): void {
    if (bigger !== this.props.bigger) void this.move();
  }

  private async move(): Promise<void> {
    const to = layoutFor(this.props.bigger);
    await this.run.forward({ from: 0 });
    this.from = to;
  }

  private buildTile(side: Side, tile: ReactNode): ReactNode {
    const { rate, bigger } = this.props;
    const to = layoutFor(bigger);
    const at = (value: number, part: keyof TileLayout) =>
      rate * (this.from[part] + (to[part] - this.from[part]) * value);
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
