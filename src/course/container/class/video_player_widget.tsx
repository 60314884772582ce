/*
 * Plays clips with up to two players, one on screen and one being prepared. A new state reaches
 * load, or seekTo when the wanted clip is already shown; show swaps the prepared player in, and
 * follow and complete report progress and the end to the parent. Callbacks of replaced players may
 * still arrive, so they are checked against the wanted player first. isPaused holds the parent's
 * wish, which outlives loading and is applied once a clip is shown.
 */
import type { ReactNode } from "react";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { monitorVideoPreload } from "@/common/manager/gauntry_monitor_manager";
import { SafeState } from "@/common/component/safe_state";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import type { NetworkStatus } from "@/common/plugin/reachability_plugin";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { videoFitStrategy } from "@/course/util/video_fit";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import type { PlaybackState } from "@/packages/zr_video_player_qz/video_player_value";
import { Box, Stack } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

interface VideoPlayerWidgetProps {
  /** Each new state may ask for another film or another moment. */
  state: EnhanceClassState;
  onProgress: (position: number) => void;
  onComplete: (videoId: string | undefined) => void;
}

const landingZone = 1000;
/**
 * Serves both as the delay before the loading sign appears, so short waits show none, and as the
 * pause before a failed clip is tried again.
 */
const patience = 2000;
const usualRatio = 16 / 9;

/** Plays the films of a lesson. The next one is made ready while the last picture still stands. */
export class VideoPlayerWidget extends SafeState<VideoPlayerWidgetProps> {
  private player: VideoPlayerController | undefined;
  private playerId: string | undefined;
  private next: { id: string; player: VideoPlayerController; onChange: () => void } | undefined;
  /** Where the wanted film is; a player that fails forgets it. */
  private moment = 0;
  /** The film ended while it was to rest; this is told when it goes on. */
  private owesEnd = false;
  private isPaused = false;
  private isLoading = false;
  /**
   * Set while a seek is under way; follow ignores positions until one lands near it.
   */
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
    // A seek is enough only if the clip is already on screen. If it is still being prepared, it is
    // loaded anew with the new start.
    if (isSame && this.playerId === videoId) this.seekTo(startPlayTime);
    else this.load(videoId, startPlayTime);
  }

  /**
   * Gives the wish rather than the player's own state, so a clip still buffering counts as
   * playing. An ended clip whose end is still owed counts as paused, which lets the parent resume
   * it.
   */
  get playbackState(): PlaybackState | undefined {
    const state = this.player?.value.playbackState;
    if (state === undefined || (state === "stopped" && !this.owesEnd)) return state;
    return this.isPaused ? "paused" : "playing";
  }

  get duration(): number | undefined {
    return this.player?.value.duration;
  }

  /** A film that has ended is at its end. */
  get position(): number {
    const { playbackState, duration } = this.player?.value ?? {};
    const hasEnded = !this.next && playbackState === "stopped";
    return hasEnded ? (duration ?? this.moment) : this.moment;
  }

  play(): void {
    this.isPaused = false;
    // A clip in preparation starts by itself, and show reads the flag, so nothing more is needed
    // yet.
    if (this.next) return;
    if (this.owesEnd) {
      // Cleared before the call, as onComplete may lead straight back into this widget.
      this.owesEnd = false;
      this.props.onComplete(this.playerId);
    } else void this.player?.play();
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
    // The old player is only paused here and disposed in show, so its last picture stays until the
    // new clip is ready.
    void this.player?.pause();
    this.isPaused = false;
    this.owesEnd = false;
    // Set before anything has played, so a failure during loading tries again from the right
    // place.
    this.moment = start;
    this.dropNext();
    const begin = Date.now();
    const player = VideoPlayerController.videoId(id);
    const onChange = () => {
      const { playbackState, isBuffering, position } = player.value;
      // The swap waits until the clip really runs at its place: with a start at 12000, a position
      // of 11800 would show a moment that was not asked for.
      if (playbackState !== "playing" || isBuffering || position < start) return;
      monitorVideoPreload(Date.now() - begin);
      this.show(player);
    };
    this.next = { id, player, onChange };
    this.waiting?.cancel();
    this.waiting = this.own(
      Timer.once(patience, () => this.setState(() => (this.isLoading = true))),
    );
    void VideoPlayManager.instance
      .videoResolution()
      .then((resolution) => player.configResolution(resolution));
    void player.setLooping(false);
    player.addListener(onChange);
    player.addStatusListener({
      onCompleted: () => this.complete(player),
      onFailed: () => this.retryLater(id, player),
    });
    void player
      .initialize()
      .then(() => player.playWithStartTime(start))
      .catch(() => this.retryLater(id, player));
  }

  /**
   * While a clip is being prepared it alone is wanted, so an end or failure of the one still on
   * screen is ignored.
   */
  private isWanted(player: VideoPlayerController): boolean {
    return this.mounted && player === (this.next?.player ?? this.player);
  }

  /** A film that broke off, as without a network, goes on from where it was. */
  private retryLater(id: string, player: VideoPlayerController): void {
    if (!this.isWanted(player)) return;
    this.setState(() => (this.isLoading = true));
    this.own(
      Timer.once(patience, () => {
        // Checked again after the wait. If one player reports its failure twice, the first timer
        // has replaced it and the second finds it unwanted.
        if (!this.isWanted(player)) return;
        // load clears the flag, so it is kept and put back; otherwise a retry would start a clip
        // that was paused.
        const { isPaused } = this;
        this.load(id, this.moment);
        this.isPaused = isPaused;
      }),
    );
  }

  private show(player: VideoPlayerController): void {
    const { next, player: previous, isPaused } = this;
    // Both onChange and complete call this; once the player has been taken over, a further call
    // does nothing.
    if (!this.mounted || next?.player !== player) return;
    player.removeListener(next.onChange);
    this.next = undefined;
    this.waiting?.cancel();
    this.seekTarget = undefined;
    this.setState(() => {
      this.player = player;
      this.playerId = next.id;
      this.isLoading = false;
    });
    player.addListener(() => this.follow(player));
    previous?.dispose();
    // Applies a pause that came during loading. Otherwise the first position is reported at once,
    // without waiting for the next change.
    if (isPaused) void player.pause();
    else this.follow(player);
  }

  private follow(player: VideoPlayerController): void {
    if (!this.mounted || player !== this.player || this.next) return;
    const { position, isBuffering, playbackState } = player.value;
    if (playbackState === "stopped") return;
    if (this.seekTarget !== undefined) {
      const way = position - this.seekTarget;
      // After a seek to 30000, late reports of the old place, such as 12000, are dropped, and so
      // is 31001. At 30400 the seek has landed and reports go on.
      if (way < 0 || way > landingZone) return;
      this.seekTarget = undefined;
    }
    this.moment = position;
    if (isBuffering !== this.isLoading) this.setState(() => (this.isLoading = isBuffering));
    if (!this.isPaused && !isBuffering) this.props.onProgress(position);
  }

  private complete(player: VideoPlayerController): void {
    // What was left of a film may be over before it was seen.
    this.show(player);
    if (!this.isWanted(player)) return;
    // An end that falls into a pause is held back so the lesson does not move on beneath a dialog;
    // play delivers it.
    if (this.isPaused) this.owesEnd = true;
    else this.props.onComplete(this.playerId);
  }

  private seekTo(moment: number): void {
    const { player } = this;
    // With a duration of 60000, a seek to 60000 or beyond is ignored. An unknown duration sets no
    // limit.
    if (!player || moment >= (player.value.duration ?? Infinity)) return;
    this.isPaused = false;
    this.owesEnd = false;
    this.moment = moment;
    this.seekTarget = moment;
    // A clip that has run out is started anew at the moment instead of being moved.
    if (player.value.playbackState === "stopped") {
      void player.playWithStartTime(moment);
      return;
    }
    void player.seekTo(moment).then(() => {
      // By the time the seek is done another clip may be on screen or a pause may have come, so
      // both are looked at again.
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
    // Height over width, so 1920 by 1080 gives 0.5625, and the fallback of 16/9 stands for an
    // upright film. A missing or zero size uses the fallback.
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
