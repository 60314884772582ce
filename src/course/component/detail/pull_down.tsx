/*
 * Turns a downward drag into a pull value in pixels. That one value moves the content down and
 * sets the height of the band above it, so the two always meet. Letting go runs the value back to
 * 0.
 */
import { createRef, type ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { css } from "@/toolkit/color";
import { recogniseDrags } from "@/toolkit/drag";
import { State } from "@/toolkit/state";

interface PullDownProps {
  /** Of what comes to light above the content. */
  color: number;
  children: ReactNode;
}

const furthest = 300;
/**
 * The content follows at half the finger's speed: a drag of 100 pulls it by 50.
 */
const resistance = 2;
const backTime = 300;

/** Fills its place with a list that gives way when it is pulled down past its top. */
export class PullDown extends State<PullDownProps> {
  private readonly element = createRef<HTMLDivElement>();
  /**
   * Runs in pixels up to furthest, not from 0 to 1.
   */
  private readonly pull = this.own(new AnimationController({ upperBound: furthest }));

  override componentDidMount(): void {
    super.componentDidMount();
    const { pull, element } = this;
    if (!element.current) return;
    const stopDrags = recogniseDrags(element.current, {
      axis: "y",
      // Drags in the other direction are refused here and stay with the list, which needs them to
      // scroll.
      takes: (direction) => direction === 1,
      onUpdate: (delta) => (pull.value += delta / resistance),
      onEnd: () => void pull.animateTo(0, { duration: backTime, curve: Curves.easeOut }),
    });
    this.own(stopDrags);
  }

  protected build(): ReactNode {
    const move = (way: number) => ({ transform: `translateY(${way}px)` });
    const grow = (height: number) => ({ height: `${height}px` });
    return (
      <div ref={this.element} className="fill">
        <Animated by={this.pull} className="fill" style={move}>
          {this.props.children}
        </Animated>
        <div style={{ position: "absolute", insetInline: 0, background: css(this.props.color) }}>
          <Animated by={this.pull} style={grow} />
        </div>
      </div>
    );
  }
}
