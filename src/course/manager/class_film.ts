import { monitorVideoPreload } from "@/common/manager/gauntry_monitor_manager";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import type { NetworkStatus } from "@/common/plugin/reachability_plugin";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import { Live } from "@/toolkit/live";
import { Timer, elapsedSince } from "@/toolkit/timer";

interface Film {
  id: string;
  player: VideoPlayerController;
}

const landingZone = 1000;
const patience = 2000;

/** Plays the films of a lesson. The next one is made ready while the last picture still stands. */
export class ClassFilm {
  /** Whose picture is to be seen. */
  readonly shown = new Live<VideoPlayerController | undefined>(undefined);
  readonly isLoading = new Live(false);
  /** Told while the film moves, in milliseconds from its start. */
  onProgress: (position: number) => void = () => {};
  /** A film that ends while it is to rest tells so when it goes on. */
  onComplete: () => void = () => {};

  private current: Film | undefined;
  private next: (Film & { onChange: () => void }) | undefined;
  /** Asked for while the film was to rest. */
  private postponed: string | undefined;
  /** Where the wanted film is; a player that fails forgets it. */
  private moment = 0;
  private isResting = false;
  private hasEnded = false;
  private owesEnd = false;
  private seekTarget: number | undefined;
  private waiting: Timer | undefined;

  get duration(): number | undefined {
    return this.player?.value.duration;
  }

  get position(): number {
    return this.hasEnded ? (this.duration ?? this.moment) : this.moment;
  }

  private get player(): VideoPlayerController | undefined {
    return this.current?.player;
  }

  play(id: string, start: number): void {
    this.moment = start;
    this.hasEnded = false;
    this.owesEnd = false;
    this.postponed = this.isResting ? id : undefined;
    if (this.isResting) return;
    const hasFailed = this.player?.value.errorDescription !== undefined;
    if (id === this.current?.id && !this.next && !hasFailed) void this.seekTo(start);
    else this.load(id, start);
  }

  setResting(isResting: boolean): void {
    if (isResting === this.isResting) return;
    this.isResting = isResting;
    if (isResting) void this.player?.pause();
    else if (this.postponed !== undefined) this.play(this.postponed, this.moment);
    else if (this.owesEnd) this.tellEnd();
    // A phone may also have stopped what was still on its way, as for a call.
    else if (!this.hasEnded) void (this.next?.player ?? this.player)?.play();
  }

  /** Tells the position now, not only at the player's next report. */
  lookAtPosition(): void {
    if (!this.next) void this.player?.readPosition();
  }

  async adjustResolution(status?: NetworkStatus): Promise<void> {
    const options = status === undefined ? {} : { status };
    const resolution = await VideoPlayManager.instance.videoResolution(options);
    await this.player?.configResolution(resolution);
  }

  dispose(): void {
    this.waiting?.cancel();
    this.dropNext();
    this.player?.dispose();
    this.current = undefined;
  }

  /** Films that are not wanted any more go before they were seen. */
  private load(id: string, start: number): void {
    void this.player?.pause();
    this.dropNext();
    const loadStart = performance.now();
    const player = VideoPlayerController.videoId(id);
    const onChange = () => {
      const { playbackState, isBuffering, position } = player.value;
      if (playbackState !== "playing" || isBuffering || position < start) return;
      void monitorVideoPreload(elapsedSince(loadStart));
      this.show(player);
    };
    this.next = { id, player, onChange };
    this.wait(() => (this.isLoading.value = true));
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

  private wait(run: () => void): void {
    this.waiting?.cancel();
    this.waiting = Timer.once(patience, run);
  }

  private isWanted(player: VideoPlayerController): boolean {
    return this.postponed === undefined && player === (this.next?.player ?? this.player);
  }

  /** A film that broke off, as without a network, goes on from where it was. */
  private retryLater(id: string, player: VideoPlayerController): void {
    if (!this.isWanted(player)) return;
    this.isLoading.value = true;
    this.wait(() => {
      // Nobody waits for a film that rests.
      if (this.isResting) this.retryLater(id, player);
      else if (this.isWanted(player)) this.load(id, this.moment);
    });
  }

  private show(player: VideoPlayerController): void {
    const { next, player: previous } = this;
    if (next?.player !== player) return;
    player.removeListener(next.onChange);
    this.next = undefined;
    this.waiting?.cancel();
    this.seekTarget = undefined;
    this.isLoading.value = false;
    this.current = next;
    this.shown.value = player;
    player.addListener(() => this.follow(player));
    previous?.dispose();
    this.follow(player);
  }

  private follow(player: VideoPlayerController): void {
    const { position, isBuffering, playbackState } = player.value;
    // Also one that was still on its way when another was asked for.
    if (this.isResting && playbackState === "playing") void player.pause();
    if (!this.isWanted(player) || playbackState === "stopped") return;
    if (this.seekTarget !== undefined) {
      const way = position - this.seekTarget;
      if (way < 0 || way > landingZone) return;
      this.seekTarget = undefined;
    }
    this.moment = position;
    this.isLoading.value = isBuffering;
    if (!this.isResting && !isBuffering) this.onProgress(position);
  }

  private complete(player: VideoPlayerController): void {
    // What was left of a film may be over before it was seen.
    this.show(player);
    if (!this.isWanted(player)) return;
    this.hasEnded = true;
    if (this.isResting) this.owesEnd = true;
    else this.tellEnd();
  }

  private tellEnd(): void {
    this.owesEnd = false;
    this.onComplete();
  }

  private async seekTo(moment: number): Promise<void> {
    const { player } = this;
    if (!player) return;
    const isOver = player.value.playbackState === "stopped";
    try {
      if (moment < (player.value.duration ?? Infinity)) {
        this.seekTarget = moment;
        if (isOver) await player.playWithStartTime(moment);
        else await player.seekTo(moment);
      } else if (isOver) {
        // It would start from its beginning.
        return this.complete(player);
      }
    } catch {
      // Without the jump the film goes on from where it is.
      this.seekTarget = undefined;
    }
    if (player === this.player) void (this.isResting ? player.pause() : player.play());
  }

  private dropNext(): void {
    this.next?.player.dispose();
    this.next = undefined;
  }
}
