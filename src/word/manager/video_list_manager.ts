/*
 * Fetches the feed in batches, appends them to the list and tells the pager to redraw. Requests go
 * through getVideoList, which lets callers share one that is under way, while loadPage sets the
 * page status and drops a batch whose learner has changed. The pager may be absent, so the list
 * and the index must be right without it.
 */
import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { onQZEvent } from "@/common/util/applog";
import { OfLearner, watchLearner } from "@/common/util/learner";
import { preloadVideo } from "@/common/util/video_preload";
import { Alog } from "@/packages/zr_alog/alog";
import { wait } from "@/toolkit/timer";
import { BaseVideoListManager } from "@/word/manager/base_video_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import { getVideoList } from "@/word/util/video_http_utils";

const tag = "videoListManager";
const retryPause = 2000;

/** The feed of short videos, the first page of the word tab. */
export class VideoListManager extends BaseVideoListManager {
  static readonly instance = new VideoListManager();

  protected readonly origin = "video";
  private readonly request = new OfLearner<{ reply?: Promise<boolean> | undefined }>(() => ({}));

  async getVideoListFirstTime(): Promise<void> {
    await DIDListenerPlugin.instance.waitingForFetchingDid();
    // One more try after the pause, and its outcome is not awaited: this promise may resolve while
    // the second request is still on its way.
    if (await this.getVideoList()) return;
    await wait(retryPause);
    void this.getVideoList();
  }

  /** Who asks meanwhile gets the same answer. */
  getVideoList(): Promise<boolean> {
    const { value: request } = this.request;
    // The reply is cleared on failure too, so the next call asks anew. It is cleared on the object
    // taken above, so an old learner's late reply cannot clear the request of a new one.
    request.reply ??= this.loadPage().finally(() => (request.reply = undefined));
    return request.reply;
  }

  private async loadPage(): Promise<boolean> {
    // Taken before the request, so that a change of learner during the wait is noticed.
    const isHere = watchLearner();
    const items = await getVideoList();
    // The hearts are those of the learner who has gone.
    if (!isHere()) return false;
    // A string or an empty list counts as a failure. As a const, this condition also narrows the
    // type of items for the call to add.
    const hasCome = typeof items !== "string" && items.length > 0;
    this.pageStatus = hasCome ? "success" : "error";
    if (hasCome) this.add(items);
    this.pager?.redraw();
    return hasCome;
  }

  private add(items: VideoFeed[]): void {
    this.data.push(...items);
    this.retries.reset();
    void Alog.info(tag, `data : ${this.data.length}`);
    for (const { videoId } of items) void preloadVideo(videoId);
    // At index 0 no change of index announces the first card, so it is shown here, provided the
    // feed is on screen.
    if (this.currentIndex > 0 || !this.listShown) return;
    this.show();
    this.preloadNextItem();
  }

  /** The hearts of another learner are others. */
  startOver(): void {
    this.data = [];
    this.currentIndex = 0;
    this.reload();
  }

  /** Fetches another batch; what is here stays. */
  reload(): void {
    // loadPage sets its status only after an await, so the "loading" below cannot overwrite the
    // outcome.
    void this.getVideoList();
    this.pageStatus = "loading";
    this.pager?.redraw();
  }

  /** Puts it behind the video on screen, and turns to it. */
  playVideo(item: VideoFeed): void {
    // reportPlay sends this type, so it is set before the index changes.
    this.slideType = "push";
    item.pushed = true;
    // With the video at index 0 on screen the item goes to 1; in an empty feed it becomes the
    // first.
    const index = this.data.length === 0 ? 0 : this.currentIndex + 1;
    this.data.splice(index, 0, item);
    if (!this.pager) this.doOnListIndexChanged(index);
    // Redrawn first, so that the pager knows of the new page before it is turned to.
    this.pager?.redraw();
    if (index > 0) this.pager?.turnTo(index);
  }

  protected override reportImpression(type: string): void {
    onQZEvent("feed_impr", { extMap: { type } });
  }

  protected override reportPlay(item: VideoFeed): void {
    item.reportVideoPlay({ type: this.slideType, match: true });
  }

  /** These are no longer liked. */
  syncCancelUpvoteState(items: readonly VideoFeed[]): void {
    // Matched by videoId, not gid, so several entries with the same film all lose their heart.
    const ids = new Set(items.map(({ videoId }) => videoId));
    for (const item of this.data) {
      if (!ids.has(item.videoId)) continue;
      item.cancelLike();
      // A card that is not built has no cell; its item alone is changed.
      this.cells.get(item)?.refreshHeart();
      this.cells.get(item)?.updateUI();
    }
  }

  override doOnListShowEvent(visible: boolean): void {
    if (this.currentVideo) this.cells.get(this.currentVideo)?.refreshHeart();
    super.doOnListShowEvent(visible);
  }
}
