import type { CSSProperties } from "react";
import { CelebrationLottie } from "@/chat/component/celebration_lottie";

const style: CSSProperties = {
  flexShrink: 1,
  width: "100%",
  minHeight: 0,
  aspectRatio: "375 / 400",
  pointerEvents: "none",
};

/** The badge of a level, smaller where a column is too low for it. */
export function BadgeAnimation({ level }: { level: number }) {
  const change = (text: string) =>
    text
      .replaceAll("png_light.png", `light_${level}.png`)
      .replaceAll("png_badge.png", `badge_${level}.png`);
  return (
    <div style={style}>
      <CelebrationLottie
        name="assets/lottie/badge.json"
        change={change}
        pictures="assets/lottie/images_badge"
      />
    </div>
  );
}
