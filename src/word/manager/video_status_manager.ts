import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { NetworkStatus } from "@/common/plugin/reachability_plugin";
import { Retries } from "@/common/util/retries";
import {
  type FeedPlayer,
  FeedPlayers,
  showNoWifiToast,
  showNoWifiToastIfNeeded,
} from "@/word/manager/feed_players";
import type { VideoFeed } from "@/word/model/video_feed";

/** Pages are told in no certain order that they come or go, so the feed before leaves first. */
let onScreen: VideoStatusManager | undefined;

/** Plays the film of the card on screen, while its feed is shown and the learner has not paused it. */
export abstract class VideoStatusManager {
  /** Whether the feed is on screen. */
  listShown = false;
  /** By the learner, or because the feed is hidden. */
  paused = false;
  /** For items that did not come. */
  readonly retries = new Retries();

  /** Whether the card on screen shows its film. */
  abstract get isVideoShow(): boolean;
  /** The item on screen. */
  abstract get currentVideo(): VideoFeed | undefined;
  /** Draws the card on screen again. */
  abstract updateCurrentPage(): void;

  togglePlayState(): void {
    this.paused = !this.paused;
    this.playOrPause();
  }

  /** The feed has come on screen or left it. */
  doOnListShowEvent(visible: boolean): void {
    if (visible === this.listShown) return;
    if (visible) onScreen?.doOnListShowEvent(false);
    onScreen = visible ? this : undefined;
    this.listShown = visible;
    this.paused = !visible;
    if (visible) VideoPlayManager.instance.detectNetworkChanged((status) => this.warn(status));
    else VideoPlayManager.instance.cancelNetworkDetection();
    this.playOrPause();
  }

  /** As `FeedPlayers.open`; a new player of the card on screen starts by itself. */
  protected openPlayer(
    item: VideoFeed,
    onNew: (player: FeedPlayer) => void,
    makePlayer?: (item: VideoFeed) => FeedPlayer,
  ): FeedPlayer {
    const start = (player: FeedPlayer) => {
      onNew(player);
      if (item === this.currentVideo && this.canPlayVideo) this.play(player);
    };
    return FeedPlayers.open(item, start, makePlayer);
  }

  private get canPlayVideo(): boolean {
    return this.listShown && this.isVideoShow && !this.paused;
  }

  protected playOrPause(): void {
    if (!this.isVideoShow) return;
    const player = FeedPlayers.find(this.currentVideo);
    if (player && this.canPlayVideo) this.play(player);
    else void player?.pause();
    this.updateCurrentPage();
  }

  private play(player: FeedPlayer): void {
    void player.play();
    void showNoWifiToastIfNeeded();
  }

  private warn(status: NetworkStatus): void {
    if (status === NetworkStatus.reachableViaWWAN && this.isVideoShow) showNoWifiToast();
  }
}
