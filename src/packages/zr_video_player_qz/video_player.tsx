/*
 * Shows a controller's picture on a host surface, fitted and turned. The controller notifies on
 * each change of its value, also for the position while playing, so the listener compares ratio
 * and texture with those last built and skips the rest. Until both are known, the placeholder or a
 * black box is built.
 */
import type { CSSProperties, ReactNode } from "react";
import type { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import { aspectRatioOf } from "@/packages/zr_video_player_qz/video_player_value";
import { HostSurface } from "@/toolkit/host_surface";
import { State } from "@/toolkit/state";
import "@/packages/zr_video_player_qz/video_player.css";

export type VideoFit = "contain" | "cover" | "fill" | "fitWidth" | "fitHeight";

interface VideoPlayerProps {
  controller: Pick<
    VideoPlayerController,
    "value" | "textureId" | "rotate" | "addListener" | "removeListener"
  >;
  fit: VideoFit;
  /** Shown while there is no picture. */
  placeHolderChild?: ReactNode;
}

/** The picture of a player. It is built again only for another picture or another form of it. */
export class VideoPlayer extends State<VideoPlayerProps> {
  private aspectRatio: number | undefined;
  private textureId: number | undefined;
  private readonly listener = (): void => {
    const { value, textureId } = this.props.controller;
    const ratio = aspectRatioOf(value);
    const isShown = ratio === this.aspectRatio && textureId === this.textureId;
    // A failure resets the value and with it the size; the ratio is then unknown and the last
    // picture is not rebuilt.
    if (ratio === undefined || isShown) return;
    this.setState(() => {
      this.aspectRatio = ratio;
      this.textureId = textureId;
    });
  };

  protected override initState(): void {
    this.props.controller.addListener(this.listener);
    // The controller may have known its size before anyone listened, and no further change need
    // come.
    this.listener();
  }

  protected override didUpdateWidget(old: VideoPlayerProps): void {
    if (old.controller === this.props.controller) return;
    old.controller.removeListener(this.listener);
    this.props.controller.addListener(this.listener);
    this.listener();
  }

  protected override dispose(): void {
    this.props.controller.removeListener(this.listener);
  }

  protected build(): ReactNode {
    const { controller, fit, placeHolderChild } = this.props;
    const { textureId, rotate } = controller;
    // The texture is read from the controller but the ratio from this state, which may still hold
    // that of the previous controller. Both checks are needed after a switch.
    if (textureId === undefined || this.aspectRatio === undefined) {
      const black = <div style={{ width: "100%", height: "100%", background: "#000" }} />;
      return placeHolderChild ?? black;
    }
    // For 540 × 960 the ratio is 0.5625. An odd number of quarter turns, such as 3 (270deg), swaps
    // the sides and needs the other class.
    return (
      <div className="video-place" style={{ "--ratio": this.aspectRatio } as CSSProperties}>
        <div className={`video-box ${fit}`}>
          <div
            className={rotate % 2 === 0 ? "fill" : "video-turned"}
            style={{ rotate: `${rotate * 90}deg` }}
          >
            <HostSurface surface={{ texture: textureId }} width="100%" height="100%" />
          </div>
        </div>
      </div>
    );
  }
}
