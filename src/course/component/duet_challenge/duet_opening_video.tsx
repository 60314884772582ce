import type { ReactNode } from "react";
import { AllRouteAware } from "@/common/component/route_aware";
import { isCovered } from "@/course/component/duet_challenge/is_covered";
import type { Opening } from "@/course/model/challenge_types";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";

interface DuetOpeningVideoProps {
  opening: Opening;
}

/** The teacher's greeting, which rests under dialogs and pages; or the first picture of a clip. */
export class DuetOpeningVideo extends AllRouteAware(State<DuetOpeningVideoProps>) {
  private player!: VideoPlayerController;
  private hasEnded = false;

  protected override initState(): void {
    const { opening } = this.props;
    const isFilm = opening.type === "film";
    const player = isFilm
      ? new VideoPlayerController({
          type: "Fennick",
          videoId: opening.videoId,
          urls: null,
          uri: null,
        })
      : VideoPlayerController.file(opening.path);
    this.player = this.own(player);
    void player.configResolution(2);
    player.addListener(() => {
      const mustRest = !isFilm || isCovered(this.context);
      if (mustRest && player.value.playbackState === "playing") void player.pause();
    });
    player.addStatusListener({ onCompleted: () => (this.hasEnded = true) });
    this.own(platform.lifecycleChanges.listen(() => this.settle()));
    void player
      .initialize()
      .then(() => player.play())
      .catch(() => {});
  }

  override didPushNext(): void {
    this.settle();
  }

  override didPopNext(): void {
    this.settle();
  }

  private settle(): void {
    if (isCovered(this.context)) void this.player.pause();
    else if (!this.hasEnded) void this.player.play();
  }

  protected build(): ReactNode {
    return <VideoPlayer controller={this.player} fit="fill" />;
  }
}
