import type { FeedItem } from "@/channels/service/feed_item";
import { afterFrame } from "@/toolkit/frame";
import { asText, isMap } from "@/toolkit/json";
import { Timer } from "@/toolkit/timer";
import { VideoFeed } from "@/word/model/video_feed";

const itemsPerFrame = 10;

/** Reads a list of the feed service without holding up a swipe; what is no item is left out. */
export async function parseVideoFeeds(list: unknown): Promise<VideoFeed[]> {
  const items = Array.isArray(list)
    ? list.filter((item) => isMap<FeedItem>(item) && "content" in item)
    : [];
  const feeds: VideoFeed[] = [];
  for (const { content } of items) {
    if (feeds.length > 0 && feeds.length % itemsPerFrame === 0) await frameOrTimeout();
    feeds.push(VideoFeed.fromJson(asText(content)));
  }
  return feeds;
}

/** No frame comes while the app is hidden. */
function frameOrTimeout(): Promise<void> {
  return new Promise((resolve) => {
    afterFrame(resolve);
    Timer.once(100, resolve);
  });
}
