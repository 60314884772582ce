import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { VideoPreloader } from "@/packages/zr_video_player_qz/video_preloader";

const asked = new Set<string>();

/** Has the host fetch the beginning of a film, as it is played on the present network. */
export async function preloadVideo(videoId: string | undefined): Promise<void> {
  const resolution = await VideoPlayManager.instance.videoResolution();
  preloadByVideoId(videoId, { resolution });
}

/** Has the host fetch the first bytes of a film or a spoken word, once in a run of the app. */
export function preloadByVideoId(
  videoId: string | undefined,
  { preloadSize = 1024 * 1024, resolution = 2 } = {},
): void {
  if (!videoId || asked.has(videoId)) return;
  asked.add(videoId);
  VideoPreloader.preloadByVideoIdAndUrls(videoId, { preloadSize, resolution });
}
