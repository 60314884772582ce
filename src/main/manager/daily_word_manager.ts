import { ask, get } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { asText, isMap } from "@/toolkit/json";
import { wordTab } from "@/word/manager/word_tab";
import { VideoFeed } from "@/word/model/video_feed";

/** Plays the film of a daily word, of which a notification has told. */
export async function getVideoAndPlay(gid: string | undefined): Promise<void> {
  if (!gid) return;
  const reply = await ask(get, "/qz_course/v1/stream_video", { gids: gid });
  if (typeof reply === "string") {
    void Alog.debug("daily_word", reply);
    return;
  }
  const entry = isMap(reply.data) ? reply.data[gid] : undefined;
  const content = isMap(entry) ? asText(entry.content) : undefined;
  const item = VideoFeed.fromJson(content, { source: "push" });
  if (item.videoId === undefined) return;
  item.reportDailyWordStart(false);
  if (item.wordItem) {
    item.wordItem.videoFrom = "daily_word_push";
    item.wordItem.showVideo = true;
  }
  wordTab.pushed = item;
  wordTab.current?.playPushed();
}
