import { CelebrationLottie } from "@/chat/component/celebration_lottie";

/** The badge of a level. */
export function BadgeAnimation({ level }: { level: number }) {
  const change = (text: string) =>
    text
      .replaceAll("png_light.png", `light_${level}.png`)
      .replaceAll("png_badge.png", `badge_${level}.png`);
  return (
    <div style={{ width: "100%", aspectRatio: "375 / 400", pointerEvents: "none" }}>
      <CelebrationLottie
        name="assets/lottie/badge.json"
        change={change}
        pictures="assets/lottie/images_badge"
      />
    </div>
  );
}
