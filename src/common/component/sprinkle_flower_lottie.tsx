import { Lottie } from "@/toolkit/lottie";
import { platform } from "@/toolkit/platform";
import { useViewContext } from "@/toolkit/view_context";

const drawnRatio = 375 / 667;

/** Petals that fall over the page while somebody celebrates. */
export function SprinkleFlowerLottie({ visible }: { visible: boolean }) {
  const { screen } = useViewContext();
  if (!visible) return null;
  const stretch = platform.isIOS ? 1 : Math.max(1, drawnRatio / (screen.width / screen.height));
  return (
    <div style={{ height: "100%", pointerEvents: "none", transform: `scaleY(${stretch})` }}>
      <Lottie name="assets/lottie/sprinkle_flower.json" height="100%" repeat />
    </div>
  );
}
