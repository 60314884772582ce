import type { AnimationItem } from "lottie-web";
import { type ReactNode, createRef } from "react";
import { SafeState } from "@/common/component/safe_state";
import { Alog } from "@/packages/zr_alog/alog";
import { AnimationController } from "@/toolkit/animation";
import { assetAddress } from "@/toolkit/assets";

interface LottieData {
  assets: { p: string; e: number }[];
}

/** The animation with the pictures of a level. */
export async function getBadgeLottieSource(level: number): Promise<LottieData> {
  const response = await fetch(assetAddress("assets/lottie/badge.json"));
  if (!response.ok) throw new Error(`The badge answered ${response.status}`);
  const text = await response.text();
  const data = JSON.parse(
    text
      .replaceAll("png_light.png", `light_${level}.png`)
      .replaceAll("png_badge.png", `badge_${level}.png`),
  ) as LottieData;
  for (const picture of data.assets) {
    picture.p = assetAddress(`assets/lottie/images_badge/${picture.p}`);
    // The player takes the address as it is.
    picture.e = 1;
  }
  return data;
}

/** The badge of a level comes in once; then its second half goes on and on. */
export class BadgeAnimation extends SafeState<{ level: number }> {
  private readonly place = createRef<HTMLDivElement>();
  private controller!: AnimationController;
  private item: AnimationItem | undefined;

  protected override initState(): void {
    super.initState();
    this.controller = this.own(new AnimationController({ duration: 4000 }));
    this.controller.addListener(() => this.draw());
    this.load().catch((error: unknown) => void Alog.error("badge animation", String(error)));
  }

  protected override dispose(): void {
    this.item?.destroy();
    super.dispose();
  }

  private async load(): Promise<void> {
    const [{ default: player }, animationData] = await Promise.all([
      import("lottie-web/build/player/lottie_light"),
      getBadgeLottieSource(this.props.level),
    ]);
    if (!this.mounted || !this.place.current) return;
    this.item = player.loadAnimation({
      container: this.place.current,
      renderer: "svg",
      loop: false,
      autoplay: false,
      animationData,
    });
    this.controller.duration = this.item.getDuration() * 1000;
    this.controller.addStatusListener((status) => {
      if (status === "completed") void this.controller.forward({ from: 0.5 });
    });
    void this.controller.forward();
  }

  private draw(): void {
    this.item?.goToAndStop(this.controller.value * (this.item.totalFrames - 1), true);
  }

  protected build(): ReactNode {
    return (
      <div
        ref={this.place}
        style={{ width: "100%", aspectRatio: "375 / 400", pointerEvents: "none" }}
      />
    );
  }
}
