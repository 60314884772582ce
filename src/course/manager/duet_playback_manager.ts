import { keptFilms } from "@/course/manager/video_upload_manager";
import type { Subtitle } from "@/course/model/subtitle";
import { Alog } from "@/packages/zr_alog/alog";
import { VideoPlayerController } from "@/packages/zr_video_player_qz/video_player_controller";
import { VideoPreloader } from "@/packages/zr_video_player_qz/video_preloader";
import { files } from "@/toolkit/files";
import { Live } from "@/toolkit/live";
import { Timer } from "@/toolkit/timer";

const tag = "DuetPlaybackManager";
const resolution = 2;
const retryDelay = 2000;

interface Replay {
  lessonId: string;
  /** Paths of films on the phone when `isLocal`, else the service's ids. */
  videos: readonly string[];
  isLocal: boolean;
  /** What is said in the clips, in their order. */
  lines: readonly (Subtitle | undefined)[];
}

type Rest = "learner" | "cover";

/** Plays the clips of a finished challenge one after the other, again and again. */
export class DuetPlaybackManager {
  /** The picture: that of the last clip until the next one plays. */
  readonly picture = new Live<VideoPlayerController | undefined>(undefined);
  /** What is said just now. */
  readonly line = new Live<Subtitle | undefined>(undefined);
  readonly isPaused = new Live(false);
  /** Whether a film of the service is still on its way. */
  readonly isLoading = new Live(false);
  private readonly rests = new Set<Rest>();
  private replay: Replay | undefined;
  private index = 0;
  private player: VideoPlayerController | undefined;
  /** Such a player never plays again. */
  private hasFailed = false;
  /** Shows its first picture and waits. */
  private still: VideoPlayerController | undefined;
  private retry: Timer | undefined;

  /** Has the first clip ready for the moment in which the challenge ends. */
  showStill(path: string): void {
    this.still = VideoPlayerController.file(path);
    this.open(this.still);
  }

  async start(replay: Replay): Promise<void> {
    this.replay = replay;
    this.index = 0;
    this.isLoading.value = !replay.isLocal;
    await this.playClip();
  }

  /** The replay goes on once it has no more reason to rest. */
  setResting(reason: Rest, isResting: boolean): void {
    if (isResting) this.rests.add(reason);
    else this.rests.delete(reason);
    this.isPaused.value = this.rests.has("learner");
    if (this.rests.size > 0) void this.player?.pause();
    else if (this.replay) void this.player?.play();
  }

  release(): void {
    this.replay = undefined;
    this.still = undefined;
    this.retry?.cancel();
    this.rests.clear();
    this.isPaused.value = false;
    this.isLoading.value = false;
    this.line.value = undefined;
    const { player, picture } = this;
    this.player = undefined;
    player?.dispose();
    if (picture.value !== player) picture.value?.dispose();
    picture.value = undefined;
  }

  private async playClip(): Promise<void> {
    const { replay, index } = this;
    const video = replay && (replay.isLocal ? await this.localVideo() : replay.videos[index]);
    if (!video || replay !== this.replay) return;
    const player = replay.isLocal
      ? VideoPlayerController.file(video)
      : new VideoPlayerController({ type: "Fennick", videoId: video, urls: null, uri: null });
    if (!this.hasFailed && isSameVideo(player, this.player)) {
      this.still = undefined;
      await this.player?.playWithStartTime(0);
      if (this.rests.size > 0) void this.player?.pause();
      return;
    }
    this.open(player);
    const next = replay.videos[(index + 1) % replay.videos.length];
    if (!replay.isLocal && next) VideoPreloader.preloadByVideoIdAndUrls(next, { resolution });
  }

  /** The phone may have moved the films since the challenge. */
  private async localVideo(): Promise<string | undefined> {
    const { replay } = this;
    const video = replay?.videos[this.index];
    if (!replay || (video && (await files.exists(video)))) return video;
    void Alog.info(tag, "file not exists, get local video.");
    const videos = await keptFilms(replay.lessonId).catch(() => []);
    if (videos.length === 0) void Alog.error(tag, "getVideosByLesson empty list!!");
    replay.videos = videos;
    this.index %= Math.max(videos.length, 1);
    return videos[this.index];
  }

  private open(player: VideoPlayerController): void {
    if (this.player !== this.picture.value) this.player?.dispose();
    this.player = player;
    this.hasFailed = false;
    void player.configResolution(resolution);
    void player.setLooping(false);
    player.addListener(() => this.follow(player));
    player.addStatusListener({
      onCompleted: () => this.playNext(player),
      onFailed: () => this.skip(player),
    });
    player.initialize().then(
      () => this.rests.size === 0 && void player.play(),
      () => this.skip(player),
    );
  }

  private playNext(player: VideoPlayerController): void {
    const { replay } = this;
    if (player !== this.player || !replay) return;
    this.index = (this.index + 1) % Math.max(replay.videos.length, 1);
    void this.playClip();
  }

  private skip(player: VideoPlayerController): void {
    if (player !== this.player) return;
    this.hasFailed = true;
    this.retry?.cancel();
    this.retry = Timer.once(retryDelay, () => this.playNext(player));
  }

  private follow(player: VideoPlayerController): void {
    if (player !== this.player) return;
    const { playbackState, position } = player.value;
    const isPlaying = playbackState === "playing";
    if (isPlaying) this.show(player);
    if (isPlaying && player === this.still) {
      this.still = undefined;
      void player.pause();
      void player.seekTo(0);
    } else if (isPlaying && this.rests.size > 0) {
      void player.pause();
    }
    if (this.isPaused.value) return;
    const line = isPlaying ? this.replay?.lines[this.index] : undefined;
    const { start = 0, end = 0 } = line ?? {};
    this.line.value = position >= start && position <= end ? line : undefined;
  }

  /** The clip before stays in sight until now. */
  private show(player: VideoPlayerController): void {
    const previous = this.picture.value;
    if (previous === player) return;
    this.picture.value = player;
    this.isLoading.value = false;
    previous?.dispose();
  }
}

function isSameVideo(one: VideoPlayerController, other: VideoPlayerController | undefined) {
  return JSON.stringify(one.source) === JSON.stringify(other?.source);
}
