import type { Size } from "@/toolkit/screen";

export type PlaybackState = "playing" | "paused" | "stopped";

/** A buffered stretch of a video, in milliseconds. */
export interface DurationRange {
  start: number;
  end: number;
}

/** What is known of a player. It is replaced as a whole. */
export interface VideoPlayerValue {
  /** Unset until the host has looked into the video. */
  readonly duration?: number;
  readonly size?: Size;
  readonly position: number;
  readonly buffered: readonly DurationRange[];
  readonly playbackState: PlaybackState;
  readonly isLooping: boolean;
  readonly isBuffering: boolean;
  /** From 0 to 1; unset while the host's own volume applies. */
  readonly volume?: number;
  readonly errorDescription?: string;
  readonly useCache: boolean;
}

export const freshValue: VideoPlayerValue = {
  position: 0,
  buffered: [],
  playbackState: "stopped",
  isLooping: false,
  isBuffering: false,
  useCache: true,
};

/** Width by height; unset for a video without a picture. */
export function aspectRatioOf({ size }: VideoPlayerValue): number | undefined {
  return size && size.height > 0 ? size.width / size.height : undefined;
}

/** Told what a player does, in the order of registration. */
export interface VideoStatusListener {
  onPlayCallBack?(result: number): void;
  onPlayingCallBack?(timestamp: number): void;
  onCompleted?(isLoop: boolean): void;
  onFailed?(code: number, message: string): void;
  onBufferingStart?(): void;
  onBufferingEnd?(): void;
}
