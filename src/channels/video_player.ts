import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface Texture {
  textureId: number;
}

/** Where a player's video comes from. */
export type VideoSource =
  | { type: "videoId"; videoId: string }
  | { type: "file"; uri: string }
  /** A file of the build, by its address in the page. */
  | { type: "asset"; asset: string; package: string | null }
  | { type: "Fennick"; videoId: string; urls: string[] | null; uri: string | null };

interface Preload {
  videoId: string;
  urls: string[] | null;
  isSystemPlayer: boolean;
  resolution: number;
}

export interface VideoPlayerMethods {
  /** The first call of all. */
  init(): void;
  create(args: VideoSource): Texture & { rotate?: number; isSystemPlayer?: boolean };
  play(args: Texture): number;
  pause(args: Texture): void;
  /** All moments are in milliseconds. */
  seekTo(args: Texture & { location: number }): boolean;
  setLooping(args: Texture & { looping: boolean }): void;
  setVolume(args: Texture & { volume: number }): void;
  configResolution(args: Texture & { resolution: number }): void;
  playWithStartTime(args: Texture & { location: number }): void;
  position(args: Texture): number;
  dispose(args: Texture): void;
  preloadByVideoIdAndUrls(args: Preload & { preloadSize: number }): void;
  cancelPreloadByVideoIdAndUrls(args: Preload): void;
}

export type VideoEvent =
  | { event: "initialized"; duration: number; width: number; height: number }
  | { event: "playbackState"; state: "playing"; timestamp?: number }
  | { event: "playbackState"; state: "paused" | "stopped" | "error" }
  | { event: "completed"; isLoop?: boolean }
  | { event: "bufferingUpdate"; values: [start: number, end: number][] }
  | { event: "bufferingStart" }
  | { event: "bufferingEnd" }
  | { event: "videoSizeChanged"; width: number; height: number }
  | { event: "dispose" };

export const videoPlayerChannel = new MethodChannel<VideoPlayerMethods>("vendel.io/videoPlayer");

/**
 * What happens to one player. A film that cannot be played, or breaks off, is an `eventError` with
 * `details: { code }`: 1002 where there is no such film, another number where it may play later.
 * What a player tells before `listen` is kept for the app: a preloaded film would play black.
 */
export const videoEventsOf = (textureId: number) =>
  new EventChannel<VideoEvent>(`vendel.io/videoPlayer/videoEvents${textureId}`);
