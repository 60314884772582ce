/*
 * Extends the player so that pausing has no effect before the first `play`, and keeps at most one
 * replaceable status listener. The static makers return this class, so that players made through
 * them behave this way too.
 */
import type { VideoSource } from "@/channels/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import type { VideoStatusListener } from "@/packages/zr_video_player_qz/video_player_value";
import { assetAddress } from "@/toolkit/assets";

/** A player that is paused only when it has been played. */
export class MyVideoPlayerController extends VideoPlayerController {
  hasPlayed = false;
  private statusListener: VideoStatusListener | undefined;

  static override asset(name: string): MyVideoPlayerController {
    const source: VideoSource = { type: "asset", asset: assetAddress(name), package: null };
    return new MyVideoPlayerController(source);
  }

  static override file(path: string): MyVideoPlayerController {
    return new MyVideoPlayerController({ type: "file", uri: `file://${path}` });
  }

  static override videoId(videoId = ""): MyVideoPlayerController {
    return new MyVideoPlayerController({ type: "videoId", videoId });
  }

  override play(): Promise<void> {
    // Set before the player is asked, so that a pause that comes while `play` is still under way
    // gets through. It is not set back here.
    this.hasPlayed = true;
    return super.play();
  }

  override async pause(): Promise<void> {
    if (this.hasPlayed) await super.pause();
  }

  /** Takes the place of the listener that was set before. */
  setStatusListener(listener: VideoStatusListener): void {
    // Setting the same listener again changes nothing. Listeners added directly with
    // `addStatusListener` are not touched by a replacement.
    if (listener === this.statusListener) return;
    if (this.statusListener) this.removeStatusListener(this.statusListener);
    this.statusListener = listener;
    this.addStatusListener(listener);
  }
}
