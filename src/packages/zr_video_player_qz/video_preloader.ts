/*
 * Asks the host to fetch videos ahead or to stop doing so, over the same channel as the players,
 * so "init" also precedes a preload. Nothing is awaited or returned.
 */
import { playerChannel } from "@/packages/zr_video_player_qz/video_player_controller";

interface PreloadOptions {
  urls?: string[] | null;
  isSystemPlayer?: boolean;
  resolution?: number;
  /** In bytes. */
  preloadSize?: number;
}

/** Has the host fetch videos before there is a player for them. */
export const VideoPreloader = {
  preloadByVideoIdAndUrls(videoId: string, options: PreloadOptions = {}): void {
    const { urls = null, isSystemPlayer = false, resolution = 2, preloadSize = 0 } = options;
    const args = { videoId, urls, isSystemPlayer, resolution, preloadSize };
    void playerChannel().invoke("preloadByVideoIdAndUrls", args);
  },

  cancelPreload(videoId: string): void {
    // Names the same player kind and resolution that a preload without options uses.
    const args = { videoId, urls: null, isSystemPlayer: false, resolution: 2 };
    void playerChannel().invoke("cancelPreloadByVideoIdAndUrls", args);
  },
};
