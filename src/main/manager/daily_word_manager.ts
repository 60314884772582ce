/*
 * Turns the id from a notification into a film and hands it to the word tab. The request may wait
 * for a network, so before the film is used the learner and the tap are checked again.
 */
import type { FeedItem } from "@/channels/service/feed_item";
import type { DataFrom } from "@/channels/service/route";
import { askFor, get } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { asText, fieldsOf } from "@/toolkit/json";
import { wordTab } from "@/word/manager/word_tab";
import { VideoFeed } from "@/word/model/video_feed";

let lastTap = 0;

/** Plays the film of a daily word, of which a notification has told, as soon as it can be had. */
export async function getVideoAndPlay(gid: string | undefined): Promise<void> {
  if (!gid) return;
  const isHere = watchLearner();
  const tap = ++lastTap;
  // With tap 1 still waiting, a second tap makes lastTap 2; 1 === 2 fails and the older request
  // gives up.
  const mayGoOn = () => isHere() && tap === lastTap;
  const read = (data: DataFrom<"GET /qz_course/v1/stream_video">) => filmOf(data[gid]);
  const path = "/qz_course/v1/stream_video";
  const item = await askFor(get, path, read, { gids: gid }, { mayGoOn });
  if (!item || typeof item === "string" || !mayGoOn()) return;
  item.reportDailyWordStart(false);
  if (item.wordItem) {
    item.wordItem.videoFrom = "daily_word_push";
    item.wordItem.showVideo = true;
  }
  // Set before playPushed is called, and kept even if no tab is current.
  wordTab.pushed = item;
  wordTab.current?.playPushed();
}

function filmOf(entry: unknown): VideoFeed | null {
  const content = asText(fieldsOf<FeedItem>(entry).content);
  const item = VideoFeed.fromJson(content, { source: "push" });
  return item.videoId === undefined ? null : item;
}
