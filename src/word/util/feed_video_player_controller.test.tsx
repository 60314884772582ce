/*
 * Checks against a demo phone which play and pause commands come through when the player of a feed
 * item is driven, first with a word card behind the item and then without one.
 */
import { expect, onTestFinished, test } from "vitest";
import { VideoFeed } from "@/word/model/video_feed";
import { WordItem } from "@/word/model/word_card";
import { FeedVideoPlayerController } from "@/word/util/feed_video_player_controller";
import { startPhone } from "../../../demo/phone/phone";

const itemOf = (facts: Partial<VideoFeed>) => Object.assign(new VideoFeed(), facts);

test("a card's video plays only while the card shows it, any other video always", async () => {
  const phone = await startPhone({ frame: false });
  const commands = () =>
    phone.calls.map(({ method }) => method).filter((name) => name === "play" || name === "pause");
  const playerOf = async (item: VideoFeed) => {
    const player = new FeedVideoPlayerController(item);
    onTestFinished(() => player.dispose());
    await player.initialize();
    return player;
  };

  const wordItem = new WordItem();
  const cardPlayer = await playerOf(itemOf({ videoId: "feed-rain", wordItem }));
  // A new card does not show its video yet, so this play goes no further and the pause finds
  // nothing to stop.
  await cardPlayer.play();
  await cardPlayer.pause();
  expect(commands()).toEqual([]);

  wordItem.showVideo = true;
  await cardPlayer.play();
  await cardPlayer.pause();
  expect(commands()).toEqual(["play", "pause"]);

  // Without a `wordItem` the flag reads as undefined, which is not `false`, so play goes through.
  await (await playerOf(itemOf({ videoId: "feed-market" }))).play();
  expect(commands()).toEqual(["play", "pause", "play"]);
});
