import type { ReactNode } from "react";
import { State } from "@/toolkit/state";
import { LoadRetryView } from "@/word/component/load_retry_view";
import { VideoFeedPager } from "@/word/component/video_feed_pager";
import { VideoLoadingPage } from "@/word/component/video_loading_page";
import { VideoListManager } from "@/word/manager/video_list_manager";

/** The feed of short videos. */
export class VideoFeedList extends State {
  private readonly manager = VideoListManager.instance;

  protected override initState(): void {
    // A video of a notification may be there alone.
    if (this.manager.pageStatus !== "success") void this.manager.getVideoListFirstTime();
  }

  private readonly buildEmpty = (): ReactNode => {
    const { manager } = this;
    if (manager.pageStatus !== "error") return <VideoLoadingPage />;
    return <LoadRetryView retries={manager.retries} onTap={() => manager.reload()} />;
  };

  protected build(): ReactNode {
    return <VideoFeedPager manager={this.manager} buildEmpty={this.buildEmpty} />;
  }
}
