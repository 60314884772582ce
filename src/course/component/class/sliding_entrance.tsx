import type { ReactNode } from "react";
import { commonSlideBottom } from "@/common/util/ui_utils";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { State } from "@/toolkit/state";

/** Moves its content up from the lower edge when it appears. */
export class SlidingEntrance extends State<{ children: ReactNode }> {
  private readonly animation = this.own(new AnimationController({ duration: 500 }));

  protected override initState(): void {
    void this.animation.forward();
  }

  protected build(): ReactNode {
    return (
      <div style={{ position: "absolute", right: 0, bottom: 0, left: 0 }}>
        <Animated by={this.animation} style={commonSlideBottom}>
          {this.props.children}
        </Animated>
      </div>
    );
  }
}
