import type { MouseEvent, ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import type { Live } from "@/toolkit/live";
import { State } from "@/toolkit/state";

const flickSpeed = 200;

interface SwipeRowProps {
  /** Which of the rows that share it is open. */
  open: Live<SwipeRow | undefined>;
  /** What a swipe uncovers at the right end. */
  actions: ReactNode;
  width: number;
  children: ReactNode;
}

/** A row that a swipe to the left opens. The next tap on it closes it, and so does another row. */
export class SwipeRow extends State<SwipeRowProps> {
  /** The share of the actions that is uncovered. */
  private position!: AnimationController;
  /** Most rows are never swiped: they do without actions. */
  private hasActions = false;

  protected override initState(): void {
    this.position = this.own(new AnimationController({ duration: 200 }));
    const follow = (row?: SwipeRow) => {
      if (row !== this) void this.position.reverse();
    };
    this.own(this.props.open.listen(follow));
  }

  protected override dispose(): void {
    this.close();
  }

  private readonly close = (): void => {
    const { open } = this.props;
    if (open.value === this) open.value = undefined;
  };

  private readonly attach = (element: HTMLDivElement) =>
    recogniseDrags(element, {
      axis: "x",
      takes: (direction) => (direction === -1 ? this.position.value < 1 : this.position.value > 0),
      onUpdate: (delta) => {
        if (!this.hasActions) this.setState(() => (this.hasActions = true));
        this.props.open.value = this;
        this.position.value -= delta / this.props.width;
      },
      onEnd: (velocity) => {
        const opens = Math.abs(velocity) > flickSpeed ? velocity < 0 : this.position.value > 0.5;
        if (opens) void this.position.forward();
        else this.close();
      },
    });

  private readonly tapContent = (event: MouseEvent): void => {
    if (this.props.open.value !== this) return;
    event.stopPropagation();
    this.close();
  };

  protected build(): ReactNode {
    const { actions, width, children } = this.props;
    const uncover = (value: number) => ({ transform: `translateX(${-value * width}px)` });
    return (
      <div ref={this.attach} style={{ position: "relative", overflow: "clip" }}>
        <div
          style={{ position: "absolute", inset: "0 0 0 auto", width }}
          onClickCapture={this.close}
        >
          {this.hasActions && actions}
        </div>
        <Animated by={this.position} style={uncover}>
          <div onClickCapture={this.tapContent}>{children}</div>
        </Animated>
      </div>
    );
  }
}
