/*
 * Controls one player of the host and mirrors its state in a value that listeners follow. Commands
 * wait on created, then go out with the texture id; what the host does comes back as events, which
 * update the value and tell the status listeners. A seek also waits on initialized, because it
 * needs the duration. Disposal completes both, so that nobody waits for ever, and from then on
 * commands and changes have no effect.
 */
import {
  type VideoEvent,
  videoEventsOf,
  videoPlayerChannel,
  type VideoPlayerMethods,
  type VideoSource,
} from "@/channels/video_player";
import {
  freshValue,
  type VideoPlayerValue,
  type VideoStatusListener,
} from "@/packages/zr_video_player_qz/video_player_value";
import { HostError } from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";
import { asBool, asInt, fieldsOf } from "@/toolkit/json";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";
import { ValueNotifier } from "@/toolkit/value_notifier";

const positionInterval = 500;

/**
 * Shared by all controllers and the preloader. It is set before the call, so "init" is sent once.
 */
let isChannelOpen = false;

/** The players' channel; the host hears of it before its first real call. */
export function playerChannel(): typeof videoPlayerChannel {
  if (!isChannelOpen) {
    isChannelOpen = true;
    void videoPlayerChannel.invoke("init");
  }
  return videoPlayerChannel;
}

/** One player of the host. Commands given before it is there wait for it. Times are milliseconds. */
export class VideoPlayerController extends ValueNotifier<VideoPlayerValue> {
  textureId: number | undefined;
  /** Quarter turns of the picture. */
  rotate = 0;
  isSystemPlayer: boolean | undefined;

  private isDisposed = false;
  /**
   * Stays true after initialize() has ended: it blocks a second creation and tells release() that
   * there is one to wait for.
   */
  private isInitializing = false;
  /** Whether the last thing that happened was a failure. */
  private hasFailed = false;
  /**
   * Completes after a failed creation or a disposal as well, so it only ends the waiting. Whether
   * there is a player is told by textureId.
   */
  private readonly created = new Completer();
  /** False when the player goes before its video is known. */
  private readonly initialized = new Completer<boolean>();
  private positionTimer: Timer | undefined;
  private events: Subscription | undefined;
  private statusListeners: VideoStatusListener[] = [];

  constructor(readonly source: VideoSource) {
    super(freshValue);
  }

  static asset(asset: string, packageName: string | null = null): VideoPlayerController {
    return new VideoPlayerController({ type: "asset", asset, package: packageName });
  }

  static file(path: string): VideoPlayerController {
    return new VideoPlayerController({ type: "file", uri: `file://${path}` });
  }

  static videoId(videoId: string): VideoPlayerController {
    return new VideoPlayerController({ type: "videoId", videoId });
  }

  addStatusListener(listener: VideoStatusListener): void {
    this.statusListeners.push(listener);
  }

  removeStatusListener(listener: VideoStatusListener): void {
    const index = this.statusListeners.indexOf(listener);
    if (index >= 0) this.statusListeners.splice(index, 1);
  }

  /** Ends when the host has a player, not when its video is known. */
  async initialize(): Promise<void> {
    // A second call returns at once and does not wait for the first.
    if (this.isInitializing || this.isDisposed) return;
    this.isInitializing = true;
    try {
      const reply = await playerChannel().invoke("create", this.source);
      this.isSystemPlayer = reply?.isSystemPlayer;
      this.textureId = reply?.textureId;
      this.rotate = reply?.rotate ?? 0;
      if (this.textureId !== undefined) {
        // Subscribed before created completes, so the events are being heard when the waiting
        // commands go out.
        this.events = videoEventsOf(this.textureId).stream.listen(
          (event) => this.onEvent(event),
          (error) => this.onError(error),
        );
      }
    } finally {
      // Also runs when the host refuses. Waiting commands then find no texture and answer null,
      // while the error goes to the caller of initialize().
      this.created.complete();
    }
  }

  async play(): Promise<void> {
    // When no player came, the listeners are told 0.
    const result = (await this.command("play")) ?? 0;
    this.tell((listener) => listener.onPlayCallBack?.(result));
  }

  async pause(): Promise<void> {
    await this.command("pause");
  }

  async seekTo(moment: number): Promise<boolean> {
    if (this.isDisposed) return false;
    if (!this.created.isCompleted) await this.created.promise;
    if (this.textureId === undefined) return false;
    // The wait is skipped when it is over, so that a seek and a pause called in a row also leave
    // in that order. False here means the player was disposed before its video was known.
    if (!this.initialized.isCompleted && !(await this.initialized.promise)) return false;
    // With a duration of 9000, a moment of 60 000 becomes 9000 and -5 becomes 0. An unknown
    // duration sets no upper limit.
    const location = Math.max(0, Math.min(moment, this.value.duration ?? Infinity));
    const reply = await this.command("seekTo", () => ({ location: Math.trunc(location) }));
    this.change({ position: location });
    return reply ?? false;
  }

  async setLooping(isLooping: boolean): Promise<void> {
    // The value changes before the command is sent, and the command reads it when it leaves. Two
    // calls made before creation therefore both send the later setting.
    this.change({ isLooping });
    await this.sendLooping();
  }

  async setVolume(volume: number): Promise<void> {
    this.change({ volume: Math.min(Math.max(volume, 0), 1) });
    await this.sendVolume();
  }

  async configResolution(resolution: number | undefined): Promise<void> {
    if (resolution !== undefined) await this.command("configResolution", () => ({ resolution }));
  }

  async playWithStartTime(location: number): Promise<void> {
    await this.command("playWithStartTime", () => ({ location: Math.trunc(location) }));
    this.change({ position: location });
  }

  override addListener(listener: () => void): void {
    if (!this.isDisposed) super.addListener(listener);
  }

  override notifyListeners(): void {
    if (!this.isDisposed) super.notifyListeners();
  }

  override dispose(): void {
    void this.release();
  }

  private async release(): Promise<void> {
    // Disposing during creation has to wait for the texture id, without which the host's player
    // could not be disposed. Commands already waiting get their turn first.
    if (this.isInitializing) await this.created.promise;
    // Checked after the wait, since several disposals may have been waiting together; only the
    // first goes on.
    if (this.isDisposed) return;
    this.isDisposed = true;
    this.created.complete();
    // Ends seeks that still wait for the video; they answer false.
    this.initialized.complete(false);
    this.positionTimer?.cancel();
    this.events?.cancel();
    this.statusListeners = [];
    super.dispose();
    // Sent directly, because command() answers null once isDisposed is set.
    const { textureId } = this;
    if (textureId !== undefined) await playerChannel().invoke("dispose", { textureId });
  }

  /**
   * Answers null without asking the host once the player is gone, or when it never came. What has
   * to wait for the player leaves in the order of the calls, with the arguments of that moment.
   */
  private async command<M extends keyof VideoPlayerMethods>(
    method: M,
    args: () => object = () => ({}),
  ): Promise<ReturnType<VideoPlayerMethods[M]> | null> {
    if (this.isDisposed) return null;
    if (!this.created.isCompleted) await this.created.promise;
    const { textureId } = this;
    // Asked again because the player may have been disposed during the wait.
    if (this.isDisposed || textureId === undefined) return null;
    // A new command opens the way for a new failure to be told.
    this.hasFailed = false;
    const call = playerChannel().invoke as (name: M, args: object) => Promise<unknown>;
    // The method was taken off the channel for the cast, so the channel is passed as its this.
    const reply = call.call(videoPlayerChannel, method, { textureId, ...args() });
    return (await reply) as ReturnType<VideoPlayerMethods[M]> | null;
  }

  private async sendLooping(): Promise<void> {
    await this.command("setLooping", () => ({ looping: this.value.isLooping }));
  }

  private async sendVolume(): Promise<void> {
    // Nothing is sent for an unset volume, which leaves the host's own in force.
    if (this.value.volume === undefined) return;
    await this.command("setVolume", () => ({ volume: this.value.volume }));
  }

  private change(changes: Partial<VideoPlayerValue>): void {
    if (!this.isDisposed) this.value = { ...this.value, ...changes };
  }

  private tell(call: (listener: VideoStatusListener) => void): void {
    // Goes through a copy, so a listener may remove itself while being told without the next one
    // being skipped.
    for (const listener of [...this.statusListeners]) call(listener);
  }

  private onEvent(event: VideoEvent): void {
    // Any event except the error state counts as a sign of life and lets the next failure be told.
    // Were the error state to clear the flag, a failure told in both ways would be reported twice.
    if (!("state" in event && event.state === "error")) this.hasFailed = false;
    switch (event.event) {
      case "initialized": {
        const { duration, width, height } = event;
        // Set before initialized completes, so that a waiting seek finds the duration to clamp to.
        this.change({ duration, size: { width, height } });
        // The host's player may be gone by now.
        Promise.all([this.sendLooping(), this.sendVolume()]).catch(() => {});
        this.initialized.complete(true);
        break;
      }
      case "playbackState":
        this.onPlaybackState(event);
        break;
      case "completed": {
        const isLoop = event.isLoop === true;
        // A looped film plays on, so its position must still be read.
        if (!isLoop) this.positionTimer?.cancel();
        this.tell((listener) => listener.onCompleted?.(isLoop));
        break;
      }
      case "bufferingUpdate":
        // A pair such as [0, 3000] becomes { start: 0, end: 3000 }.
        this.change({ buffered: event.values.map(([start, end]) => ({ start, end })) });
        break;
      case "bufferingStart":
        this.change({ isBuffering: true });
        this.tell((listener) => listener.onBufferingStart?.());
        break;
      case "bufferingEnd":
        this.change({ isBuffering: false });
        this.tell((listener) => listener.onBufferingEnd?.());
        break;
      case "videoSizeChanged":
        this.change({ size: { width: event.width, height: event.height } });
        break;
      case "dispose":
        this.dispose();
        break;
    }
  }

  private onPlaybackState(event: VideoEvent & { event: "playbackState" }): void {
    // Each state ends the old timer first, so "playing" told twice does not leave two of them
    // running.
    this.positionTimer?.cancel();
    if (event.state === "playing") {
      const { timestamp = 0 } = event;
      // The listeners hear of it before the value says "playing".
      this.tell((listener) => listener.onPlayingCallBack?.(timestamp));
      this.change({ playbackState: "playing" });
      this.positionTimer = Timer.periodic(positionInterval, () => void this.readPosition());
    }
    if (event.state === "paused") this.change({ playbackState: "paused" });
    if (event.state === "stopped") this.change({ playbackState: "stopped", position: 0 });
    if (event.state === "error") {
      this.onError(new HostError({ code: "player", message: "The film broke off" }));
    }
  }

  /** Tells the listeners, who otherwise hear of the position every half second. */
  async readPosition(): Promise<void> {
    // A failed or unanswered question leaves the position as it was.
    const position = await this.command("position").catch(() => null);
    if (position !== null) this.change({ position });
  }

  private onError(error: unknown): void {
    // A host may tell both as a state and as an error.
    if (this.hasFailed) return;
    // Holds until the next command or the next event other than an error state.
    this.hasFailed = true;
    const { message, details } = error instanceof HostError ? error : new HostError({ code: "" });
    const facts = fieldsOf(details);
    const useCache = asBool(facts.useCache) ?? true;
    // Starts from the fresh value, so duration, size, looping and volume are dropped and the state
    // is "stopped".
    this.value = { ...freshValue, errorDescription: message, useCache };
    this.positionTimer?.cancel();
    // Details of { code: 1002 } give onFailed(1002, message); without a readable code it is 0.
    this.tell((listener) => listener.onFailed?.(asInt(facts.code) ?? 0, message));
  }
}
