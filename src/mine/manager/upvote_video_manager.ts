import type { DataFrom } from "@/channels/service/route";
import { askFor, get } from "@/common/util/http_util";
import { LastKnown } from "@/common/util/last_known";
import { asInt, asList } from "@/toolkit/json";
import { BaseVideoListManager } from "@/word/manager/base_video_list_manager";
import { VideoListManager } from "@/word/manager/video_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { VideoFeed } from "@/word/model/video_feed";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";

const path = "/qz_course/v1/digg_info";
const pageSize = 18;

const readPage = ({ videos }: DataFrom<"GET /qz_course/v1/digg_info">) =>
  asList(videos ?? [], (video) => video);

/** The short videos that the learner likes. */
export class UpvoteVideoManager extends BaseVideoListManager {
  static readonly instance = new UpvoteVideoManager();

  protected readonly origin = "liked_page";
  /** Those that have been loaded and are still liked; `data` keeps the others while they are open. */
  upvoted: VideoFeed[] = [];

  /** How many videos she likes. */
  readonly count = new LastKnown({
    key: "liked_videos",
    ask: (mayGoOn) => askFor(get, path, (data) => asInt(data.amount), { req_type: 0 }, { mayGoOn }),
    read: asInt,
  });
  /** A page has brought nothing new: what else is counted cannot be shown. */
  private isAtEnd = false;
  private loading: Promise<boolean> | undefined;
  /** The visit to the liked videos; what comes for an earlier one is dropped. */
  private visit = 0;

  override currentIndex = -1;

  get hasMore(): boolean {
    return !this.isAtEnd && this.upvoted.length < (this.count.value ?? Infinity);
  }

  /** Fetches the next page; who asks meanwhile gets the same answer. */
  getVideoList(): Promise<boolean> {
    if (this.loading) return this.loading;
    const loading = this.loadPage(this.visit).finally(() => {
      if (this.loading === loading) this.loading = undefined;
    });
    this.loading = loading;
    return loading;
  }

  private async loadPage(visit: number): Promise<boolean> {
    const offset = this.upvoted.length;
    const page = await askFor(get, path, readPage, {
      req_type: 1,
      page_size: pageSize,
      offset,
      list_order: 0,
    });
    const items = typeof page === "string" ? undefined : await parseVideoFeeds(page);
    // An error would show on a page that has not asked.
    if (visit !== this.visit) return true;
    if (!items) return false;
    // A page moves when the service does not hear of a like that was taken back.
    const known = new Set([...this.data, ...this.upvoted].map(({ gid }) => gid));
    const liked = items.filter(({ gid, videoId }) => videoId && !known.has(gid));
    this.isAtEnd = liked.length === 0;
    this.upvoted.push(...liked);
    if (this.currentIndex >= 0) this.data.push(...liked);
    this.pager?.redraw();
    if (this.currentIndex === 0) this.preloadNextItem();
    return true;
  }

  /** Opens the liked videos at one of them. */
  open(item: VideoFeed): void {
    this.data = [...this.upvoted];
    this.currentIndex = this.data.indexOf(item);
  }

  override doOnFavoriteClick(): void {
    const item = this.currentVideo;
    if (!item) return;
    const others = this.upvoted.filter((each) => each !== item);
    this.upvoted = item.liked ? others : [item, ...others];
    this.count.change((count) => Math.max(count + (item.liked ? -1 : 1), 0));
    super.doOnFavoriteClick();
  }

  /** The videos have been closed: tells the other feeds which are not liked any more. */
  doOnDispose(): void {
    const gone = this.data.filter(({ liked }) => !liked);
    VideoListManager.instance.syncCancelUpvoteState(gone);
    wordTab.current?.syncCancelUpvoteState(gone);
    this.data = [];
    this.currentIndex = -1;
  }

  /** The next visit begins with nothing. */
  releaseData(): void {
    this.visit++;
    this.loading = undefined;
    this.isAtEnd = false;
    this.upvoted = [];
  }
}
