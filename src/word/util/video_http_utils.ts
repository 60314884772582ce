import type { ArgsOf, PathOf } from "@/channels/service/route";
import { hosts } from "@/common/constant/hosts";
import { ask, badData, get, post } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { textOf } from "@/toolkit/text_of";
import type { VideoFeed } from "@/word/model/video_feed";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";

type FeedPath = Extract<PathOf<"GET">, `/api/feed/${string}`>;

interface FeedPage {
  items: VideoFeed[];
  hasMore: boolean;
}

/** The next items of a feed, or a text to show. The feed service has an envelope of its own. */
export async function getFeedPage(
  path: FeedPath,
  params: ArgsOf<"GET", FeedPath>,
): Promise<FeedPage | string> {
  const reply = await ask(get, path, params, { baseUrl: hosts.feed });
  if (typeof reply === "string") return reply;
  const { message, data, has_more } = reply;
  if (message === "success" && Array.isArray(data)) {
    return { items: await parseVideoFeeds(data), hasMore: has_more !== false };
  }
  void Alog.error("video http util", `${path} ${textOf(params)} ${textOf(reply)}`);
  return badData;
}

/** The next batch of short videos, or a text to show. */
export async function getVideoList(): Promise<VideoFeed[] | string> {
  const page = await getFeedPage("/api/feed/mirelo_smallvideo/v1/", {
    category: "mirelo_smallvideo",
    aid: 1555,
  });
  if (typeof page === "string") return page;
  for (const { wordItem } of page.items) if (wordItem) wordItem.videoFrom = "daily_word_feed";
  return page.items;
}

/** Tells the service whether the learner likes the video. */
export async function favoriteClick({ liked, gid, originUserId }: VideoFeed): Promise<void> {
  const path = `/ugc/video/v1/digg/${liked ? "digg" : "cancel"}/` as const;
  await ask(post, path, { group_id: gid, video_uid: originUserId ?? "" }, { baseUrl: hosts.ugc });
}
