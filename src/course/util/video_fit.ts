import type { VideoFit } from "@/packages/zr_video_player_qz/video_player";

/** How a film of a form, its height by its width, fills a screen. */
export function videoFitStrategy(
  screen: { width: number; height: number },
  aspectRatio: number,
  { landscape = false } = {},
): VideoFit {
  const isKnown = aspectRatio > 0 && screen.width > 0 && screen.height > 0;
  const screenRatio = Math.round((100 * screen.height) / screen.width) / 100;
  if (landscape) return isKnown && aspectRatio > screenRatio ? "fitHeight" : "fitWidth";
  const limit = screenRatio >= 2 ? 1.7 : 1.6;
  return !isKnown || aspectRatio > limit ? "cover" : "fitWidth";
}
