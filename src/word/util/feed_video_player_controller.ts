import { MyVideoPlayerController } from "@/common/util/my_video_player_controller";
import type { VideoFeed } from "@/word/model/video_feed";

/** The player of a feed's item. It rests while the item's card shows the word. */
export class FeedVideoPlayerController extends MyVideoPlayerController {
  constructor(readonly videoFeed: VideoFeed) {
    super({ type: "videoId", videoId: videoFeed.videoId ?? "" });
  }

  override async play(): Promise<void> {
    if (this.videoFeed.wordItem?.showVideo !== false) await super.play();
  }
}
