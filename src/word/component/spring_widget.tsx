import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, springMotion, type SpringOptions } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

interface SpringWidgetProps {
  spring?: SpringOptions;
  /** The point that stays in its place, as a CSS position. */
  scaleAlign?: string;
  /** Fades the content out once it has popped in. */
  reverseWhenDone?: boolean;
  visibleWhenBuilt?: boolean;
  onAnimationEnd?: () => void;
  children: ReactNode;
}

const defaultSpring: SpringOptions = { mass: 1, stiffness: 300, damping: 20 };
/** The spring's first second is played in this time. */
const popTime = 800;
const fadeTime = 200;

/** Pops its content in on a spring. Its owner starts it through the view's key. */
export class SpringWidget extends State<SpringWidgetProps> {
  private readonly pop = this.own(new AnimationController({ duration: popTime }));
  private readonly fade = this.own(new AnimationController({ duration: fadeTime }));
  private readonly spring = springMotion({
    ...(this.props.spring ?? defaultSpring),
    from: 0,
    to: 1,
    velocity: 0,
  });
  private isVisible = this.props.visibleWhenBuilt ?? false;

  protected override initState(): void {
    this.pop.addStatusListener((status) => {
      if (status === "completed") this.props.onAnimationEnd?.();
    });
    if (this.isVisible) this.pop.value = 1;
  }

  async startAnimation(): Promise<void> {
    if (!this.mounted) return;
    this.setVisible(true);
    this.fade.reset();
    await this.pop.forward({ from: 0 });
    if (this.props.reverseWhenDone) this.reverse();
  }

  reverse(): void {
    if (this.mounted) void this.fade.forward({ from: 0 });
  }

  /** Shows the content at its full size, unless it is just popping in, or hides it. */
  refreshRedHeartVisible(isVisible: boolean): void {
    if (!this.mounted) return;
    if (isVisible && !this.pop.isAnimating) {
      this.fade.reset();
      this.pop.value = 1;
    }
    this.setVisible(isVisible);
  }

  private setVisible(isVisible: boolean): void {
    if (isVisible !== this.isVisible) this.setState(() => (this.isVisible = isVisible));
  }

  protected build(): ReactNode {
    if (!this.isVisible) return null;
    const { scaleAlign: transformOrigin = "center", children } = this.props;
    const scaled = (scale: number) => ({ transform: `scale(${scale})`, transformOrigin });
    return (
      <Animated by={this.fade} style={(gone) => ({ ...scaled(1 - gone), opacity: 1 - gone })}>
        <Animated by={this.pop} style={(time) => scaled(this.spring(1000 * time).value)}>
          {children}
        </Animated>
      </Animated>
    );
  }
}
