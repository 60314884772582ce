import { QZToast } from "@/common/component/toast";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { SimpleLruMap } from "@/common/util/lru_map";
import { Alog } from "@/packages/zr_alog/alog";
import { textOf } from "@/toolkit/text_of";
import type { VideoFeed } from "@/word/model/video_feed";
import { FeedVideoPlayerController } from "@/word/util/feed_video_player_controller";

/** What feeds use of a player. */
export type FeedPlayer = Pick<
  FeedVideoPlayerController,
  | "value"
  | "textureId"
  | "rotate"
  | "initialize"
  | "play"
  | "pause"
  | "seekTo"
  | "setLooping"
  | "configResolution"
  | "addListener"
  | "removeListener"
  | "addStatusListener"
  | "dispose"
>;

const players = new SimpleLruMap<VideoFeed, FeedPlayer>(3, {
  doBeforeRemoved: (player) => player.dispose(),
});

/** Until the settings are known. */
const firstResolution = 3;

/**
 * The three players that all feeds share. A fourth one takes the place of that which was not asked
 * for the longest, so nobody keeps a player: ask again.
 */
export const FeedPlayers = {
  find(item: VideoFeed | undefined): FeedPlayer | undefined {
    return item && players.get(item);
  },

  /** `onNew` gets a player that has just been made, to listen to it. */
  open(
    item: VideoFeed,
    onNew: (player: FeedPlayer) => void,
    makePlayer: (item: VideoFeed) => FeedPlayer = (feed) => new FeedVideoPlayerController(feed),
  ): FeedPlayer {
    const known = players.get(item);
    if (known) return known;
    const player = makePlayer(item);
    players.add(item, player);
    void player.configResolution(firstResolution);
    void player.setLooping(true);
    player.initialize().catch((error: unknown) => Alog.error("feed players", textOf(error)));
    void VideoPlayManager.instance
      .videoResolution()
      .then((resolution) => player.configResolution(resolution));
    onNew(player);
    return player;
  },

  remove(item: VideoFeed): void {
    players.remove(item);
  },

  clear({ keepItem }: { keepItem?: VideoFeed | undefined } = {}): void {
    for (const item of players.keys) if (item !== keepItem) players.remove(item);
  },
};

let isWarned = false;

export function showNoWifiToast(): void {
  QZToast.showToast("当前为非WiFi，请注意流量消耗");
}

/** Once in a run of the app, and only where the learner has not allowed films on mobile data. */
export async function showNoWifiToastIfNeeded(): Promise<void> {
  if (isWarned || (await VideoPlayManager.instance.autoPlayVideo()) || isWarned) return;
  isWarned = true;
  showNoWifiToast();
}
