import { onQZEvent } from "@/common/util/applog";
import type { PageStatus } from "@/common/util/page_status";
import type { Subtitle } from "@/course/model/subtitle";
import { preload } from "@/packages/zr_image/advanced_image_provider";
import { ViewKey } from "@/toolkit/state";
import type { SpringWidget } from "@/word/component/spring_widget";
import type { VideoRefreshBar } from "@/word/component/video_refresh_bar";
import { type FeedPlayer, FeedPlayers } from "@/word/manager/feed_players";
import { VideoStatusManager } from "@/word/manager/video_status_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import { OsprelReporter } from "@/word/util/osprel_reporter";
import { favoriteClick } from "@/word/util/video_http_utils";

/** A video's page, as its feed reaches it. */
export interface VideoCell {
  updateUI(): void;
  /** Shows a line under the film; none without one. */
  updateSubtitle(line?: Subtitle): void;
  /** Shows the heart as the item has it. */
  refreshHeart(): void;
}

/** The view that pages through a feed. */
interface VideoPager {
  redraw(): void;
  /** Moves to a page in 300 ms. */
  turnTo(index: number): void;
}

/** From so many pages before the end on, a feed gets more. */
const nearEnd = 2;

/** A feed of short videos: its items, the one on screen, and what plays. */
export abstract class BaseVideoListManager extends VideoStatusManager {
  data: VideoFeed[] = [];
  currentIndex = 0;
  pageStatus: PageStatus = "loading";
  /** How the item on screen was reached. */
  slideType = "next";
  /** The item on screen keeps its cover until its film plays. */
  needRefreshVideo = false;
  pager: VideoPager | undefined;
  /** The pages that are mounted. */
  readonly cells = new Map<VideoFeed, VideoCell>();
  /** The heart over the pager, which a double tap starts. */
  readonly bigHeartKey = new ViewKey<SpringWidget>();
  readonly bottomRefreshKey = new ViewKey<VideoRefreshBar>();

  /** What was on screen last, and where it stood. */
  private last: { item: VideoFeed; index: number } | undefined;

  /** Where a like comes from, as analytics name it. */
  protected abstract readonly origin: string;

  /** Fetches more items; false when none have come. */
  abstract getVideoList(): Promise<boolean>;

  get currentVideo(): VideoFeed | undefined {
    return this.data[this.currentIndex];
  }

  get isVideoShow(): boolean {
    return !!this.currentVideo?.videoId;
  }

  private get currentCell(): VideoCell | undefined {
    return this.currentVideo && this.cells.get(this.currentVideo);
  }

  updateCurrentPage(): void {
    this.currentCell?.updateUI();
    this.updateBar();
  }

  /** Whether the item is on screen, and its film has begun. */
  isPlaying(item: VideoFeed): boolean {
    return this.listShown && item === this.currentVideo && !this.needRefreshVideo;
  }

  /** Makes a player when there is none. */
  playerOf(item: VideoFeed): FeedPlayer | undefined {
    if (!item.videoId) return undefined;
    return this.openPlayer(item, (player) => {
      player.addListener(() => this.onValue(item, player));
      player.addStatusListener(item);
    });
  }

  private onValue(item: VideoFeed, player: FeedPlayer): void {
    const { playbackState, position } = player.value;
    if (playbackState !== "playing") {
      const isPausedByLearner = this.paused && this.listShown;
      if (!isPausedByLearner) item.reportVideoOver({ controller: player });
      return;
    }
    if (!this.listShown) {
      FeedPlayers.remove(item);
      return;
    }
    if (item !== this.currentVideo || this.paused) {
      void player.pause();
      return;
    }
    this.reportPlay(item);
    if (item.wordItem) {
      OsprelReporter.instance.onVideoProgress(item.gid, player);
      const line = item.wordItem.subtitles.find(
        ({ start = 0, end = 0 }) => start < position && position < end,
      );
      if (item.wordItem.subtitles.length > 0) this.currentCell?.updateSubtitle(line);
    }
    if (!this.needRefreshVideo) return;
    this.needRefreshVideo = false;
    this.updateCurrentPage();
  }

  /** Plays what is on screen, or pauses it. */
  protected show(): void {
    const { currentVideo: item, currentIndex: index, last } = this;
    if (!item) return;
    this.playerOf(item);
    this.playOrPause();
    if (item !== last?.item) last?.item.reportDailyWordLeave();
    this.last = { item, index };
    if (this.listShown) item.reportDailyWordStart(index < (last?.index ?? 0));
    else item.reportDailyWordLeave();
  }

  /** The pager has come to another page. */
  doOnListIndexChanged(index: number): void {
    if (index === this.currentIndex) return;
    this.slideType = this.currentIndex < index ? "next" : "prev";
    this.reportImpression(this.slideType);
    const { currentVideo: left } = this;
    void FeedPlayers.find(left)?.pause();
    left?.reportVideoOver({ controller: FeedPlayers.find(left) });
    this.paused = false;
    this.currentIndex = index;
    this.needRefreshVideo = true;
    void FeedPlayers.find(this.currentVideo)?.seekTo(0);
    this.show();
    this.preloadNextItem();
    if (index >= this.data.length - nearEnd) void this.getVideoList();
  }

  override doOnListShowEvent(visible: boolean): void {
    if (visible === this.listShown) return;
    if (visible) this.reportImpression("next");
    this.needRefreshVideo = true;
    super.doOnListShowEvent(visible);
    this.show();
    if (visible) return;
    const { currentVideo } = this;
    currentVideo?.reportVideoOver({ controller: FeedPlayers.find(currentVideo) });
  }

  /** Another film has come on screen, by a swipe ("next", "prev") or with the feed. */
  protected reportImpression(_type: string): void {}
  /** The film on screen plays; told again and again. */
  protected reportPlay(_item: VideoFeed): void {}

  /** Has the next film ready at its first picture. */
  protected preloadNextItem(): void {
    const next = this.data[this.currentIndex + 1];
    if (!next?.videoId) return;
    void this.playerOf(next)?.play();
    if (!next.coverUrl) return;
    preload(next.coverUrl);
    if (next.avatarUrl) preload(next.avatarUrl);
  }

  private updateBar(): void {
    const isWaiting =
      this.needRefreshVideo && this.listShown && !this.paused && !!this.currentVideo?.videoId;
    const { state } = this.bottomRefreshKey;
    if (isWaiting) state?.startAnimation();
    else state?.stopAnimation();
  }

  /** The learner likes the video on screen, or no longer. */
  doOnFavoriteClick(): void {
    const item = this.currentVideo;
    if (!item) return;
    item.liked = !item.liked;
    const { diggCount, liked, videoId, wordItem } = item;
    if (!videoId) item.diggCount = 0;
    else if (diggCount === undefined) item.diggCount = 1;
    else item.diggCount = Math.max(diggCount + (liked ? 1 : -1), 0);
    this.currentCell?.updateUI();
    void favoriteClick(item);
    const isShort = !wordItem || wordItem.source === 2 || wordItem.source === 3;
    onQZEvent("like", {
      extMap: {
        enter_from: this.origin,
        video_from: item.courseId
          ? "mirelo"
          : item.dailyWord
            ? "daily_word"
            : isShort
              ? "tivvo"
              : "ED",
        type: liked ? "like" : "cancle_like",
        gid: item.gid,
      },
    });
  }
}
