/*
 * Rotates a radar picture for as long as it is mounted, with one controller that starts in
 * initState.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { State } from "@/toolkit/state";

/** Turns while somebody is looked for. */
export class RadarWidget extends State {
  private turn!: AnimationController;

  protected override initState(): void {
    this.turn = this.own(new AnimationController({ duration: 3000 }));
    // One turn takes 3000 ms. A full turn looks like none, so the restart at 0 shows no jump.
    void this.turn.repeat();
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.turn} style={(value) => ({ transform: `rotate(${value}turn)` })}>
        <Image name="images/chat/radar.png" width={92} height={92} />
      </Animated>
    );
  }
}
