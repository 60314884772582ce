import type { ReactNode } from "react";
import { monitorVideoPreload } from "@/common/manager/gauntry_monitor_manager";
import { SafeState } from "@/common/component/safe_state";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import type { NetworkStatus } from "@/common/plugin/reachability_plugin";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { videoFitStrategy } from "@/course/util/video_fit";
import { CustomizedProgressIndicator } from "@/main/component/customized_progress_indicator";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import type { PlaybackState } from "@/packages/zr_video_player_qz/video_player_value";
import { Box, Stack } from "@/toolkit/layout";
import type { Timer } from "@/toolkit/timer";

interface VideoPlayerWidgetProps {
  /** Each new state may ask for another film or another moment. */
  state: EnhanceClassState;
  onProgress: (position: number) => void;
  onComplete: (videoId: string | undefined) => void;
}

const landingZone = 1000;
const patience = 2000;
const usualRatio = 16 / 9;

/** Plays the films of a lesson. The next one is made ready while the last picture still stands. */
export class VideoPlayerWidget extends SafeState<VideoPlayerWidgetProps> {
  private player: VideoPlayerController | undefined;
  private playerId: string | undefined;
  private next: { id: string; player: VideoPlayerController } | undefined;
  private isPaused = false;
  private isLoading = false;
  private seekTarget: number | undefined;
  private waiting: Timer | undefined;

  protected override initState(): void {
    super.initState();
    const { videoId, startPlayTime } = this.props.state;
    if (videoId) this.load(videoId, startPlayTime);
  }

  protected override didUpdateWidget(old: VideoPlayerWidgetProps): void {
    const { state } = this.props;
    if (state === old.state || !state.videoId) return;
    const { videoId, startPlayTime, replay } = state;
    const isSame = videoId === old.state.videoId;
    if (isSame && !replay && startPlayTime === old.state.startPlayTime) return;
    if (isSame && this.playerId === videoId) this.seekTo(startPlayTime);
    else this.load(videoId, startPlayTime);
  }

  get playbackState(): PlaybackState | undefined {
    const state = this.player?.value.playbackState;
    if (state === undefined || state === "stopped") return state;
    return this.isPaused ? "paused" : "playing";
  }

  get duration(): number | undefined {
    return this.player?.value.duration;
  }

  /** A film that has ended is at its end. */
  get position(): number {
    const { playbackState, duration = 0, position = 0 } = this.player?.value ?? {};
    return playbackState === "stopped" ? duration : position;
  }

  play(): void {
    this.isPaused = false;
    void this.player?.play();
  }

  pause(): void {
    this.isPaused = true;
    void this.player?.pause();
  }

  async adjustResolutionIfNeeded(status?: NetworkStatus): Promise<void> {
    const options = status === undefined ? {} : { status };
    const resolution = await VideoPlayManager.instance.videoResolution(options);
    await this.player?.configResolution(resolution);
  }

  /** Films that are not wanted any more go before they were seen. */
  private load(id: string, start: number): void {
    void this.player?.pause();
    this.isPaused = false;
    this.dropNext();
    const begin = Date.now();
    const player = VideoPlayerController.videoId(id);
    this.next = { id, player };
    this.cancelTimer(this.waiting);
    this.waiting = this.createTimerBindingState(patience, () =>
      this.setState(() => (this.isLoading = true)),
    );
    void VideoPlayManager.instance
      .videoResolution()
      .then((resolution) => player.configResolution(resolution));
    void player.setLooping(false);
    const show = () => {
      const { playbackState, isBuffering, position } = player.value;
      if (playbackState !== "playing" || isBuffering || position < start) return;
      player.removeListener(show);
      monitorVideoPreload(Date.now() - begin);
      this.show(id, player);
    };
    player.addListener(show);
    void player.initialize().then(() => player.playWithStartTime(start));
  }

  private show(id: string, player: VideoPlayerController): void {
    if (!this.mounted || this.next?.player !== player) return player.dispose();
    const { player: previous, isPaused } = this;
    this.next = undefined;
    this.cancelTimer(this.waiting);
    this.seekTarget = undefined;
    this.setState(() => {
      this.player = player;
      this.playerId = id;
      this.isLoading = false;
    });
    player.addListener(() => this.follow(player));
    player.addStatusListener({ onCompleted: () => this.complete(player) });
    if (isPaused) void player.pause();
    previous?.dispose();
  }

  private follow(player: VideoPlayerController): void {
    if (!this.mounted || player !== this.player || this.next) return;
    const { position, isBuffering } = player.value;
    if (this.seekTarget !== undefined) {
      const way = position - this.seekTarget;
      if (way < 0 || way > landingZone) return;
      this.seekTarget = undefined;
    }
    if (isBuffering !== this.isLoading) this.setState(() => (this.isLoading = isBuffering));
    if (!this.isPaused && !isBuffering) this.props.onProgress(position);
  }

  private complete(player: VideoPlayerController): void {
    if (!this.mounted || player !== this.player || this.isPaused || this.next) return;
    this.props.onComplete(this.playerId);
  }

  private seekTo(moment: number): void {
    const { player } = this;
    if (!player || moment >= (player.value.duration ?? Infinity)) return;
    this.isPaused = false;
    this.seekTarget = moment;
    if (player.value.playbackState === "stopped") {
      void player.playWithStartTime(moment);
      return;
    }
    void player.seekTo(moment).then(() => {
      if (player === this.player) void (this.isPaused ? player.pause() : player.play());
    });
  }

  private dropNext(): void {
    this.next?.player.dispose();
    this.next = undefined;
  }

  protected override dispose(): void {
    this.dropNext();
    this.player?.dispose();
    super.dispose();
  }

  protected build(): ReactNode {
    const { lesson, video } = this.props.state;
    const { width, height } = video ?? {};
    const ratio = width && height ? height / width : usualRatio;
    const landscape = lesson.isLandscapeMode;
    return (
      <Stack
        height="100%"
        color={0xff000000}
        padding={{ bottom: landscape ? 0 : this.padding.bottom }}
      >
        {this.player && (
          <VideoPlayer
            controller={this.player}
            fit={videoFitStrategy(this.context.screen, ratio, { landscape })}
          />
        )}
        {this.isLoading && (
          <Box left={0} top={0} width="100%" height="100%" align="center">
            <CustomizedProgressIndicator progressColor={0xffffffff} />
          </Box>
        )}
      </Stack>
    );
  }
}
