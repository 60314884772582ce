import { hosts } from "@/common/constant/hosts";
import { ask, get, post } from "@/common/util/http_util";
import { textOf } from "@/toolkit/text_of";
import type { VideoFeed } from "@/word/model/video_feed";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";

let isGettingVideoList = false;

/**
 * The next batch of short videos, or a text that says why there is none; undefined while another
 * batch is on its way.
 */
export async function getVideoList(): Promise<VideoFeed[] | string | undefined> {
  if (isGettingVideoList) return undefined;
  isGettingVideoList = true;
  try {
    const params = { aid: 1555, category: "mirelo_smallvideo" };
    const reply = await ask(get, "/api/feed/mirelo_smallvideo/v1/", params, {
      baseUrl: hosts.feed,
    });
    if (typeof reply === "string") return reply;
    const { message, data } = reply;
    if (message !== "success" || (data != null && !Array.isArray(data))) return textOf(reply);
    const items = await parseVideoFeeds(data);
    for (const { wordItem } of items) if (wordItem) wordItem.videoFrom = "daily_word_feed";
    return items;
  } finally {
    isGettingVideoList = false;
  }
}

/** Tells the service whether the learner likes the video. */
export async function favoriteClick({ liked, gid, originUserId }: VideoFeed): Promise<void> {
  const path = `/ugc/video/v1/digg/${liked ? "digg" : "cancel"}/`;
  await ask(post, path, { group_id: gid, video_uid: originUserId ?? "" }, { baseUrl: hosts.ugc });
}
