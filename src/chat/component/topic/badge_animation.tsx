import type { ReactNode } from "react";
import { AnimationController } from "@/toolkit/animation";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";

/** The badge of a level comes in once; then its second half goes on and on. */
export class BadgeAnimation extends State<{ level: number }> {
  private controller!: AnimationController;

  protected override initState(): void {
    this.controller = this.own(new AnimationController());
    this.controller.addStatusListener((status) => {
      if (status === "completed") void this.controller.forward({ from: 0.5 });
    });
  }

  private play(duration: number): void {
    this.controller.duration = duration;
    void this.controller.forward();
  }

  protected build(): ReactNode {
    const { level } = this.props;
    return (
      <div style={{ width: "100%", aspectRatio: "375 / 400", pointerEvents: "none" }}>
        <Lottie
          name="assets/lottie/badge.json"
          change={(text) =>
            text
              .replaceAll("png_light.png", `light_${level}.png`)
              .replaceAll("png_badge.png", `badge_${level}.png`)
          }
          pictures="assets/lottie/images_badge"
          controller={this.controller}
          height="100%"
          onLoaded={(duration) => this.play(duration)}
        />
      </div>
    );
  }
}
