/*
 * Runs the shared player pool and VideoStatusManager against the demo phone, which logs the calls
 * that reach it by method name. The tests compare that log, or the state of a player, with what
 * the feeds did. Much of it arrives asynchronously, hence the polls. The pool and the flag behind
 * the mobile data toast live in their module and so outlast a single test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { QZToast } from "@/common/component/toast";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { preloadByVideoId, preloadVideo } from "@/common/util/video_preload";
import { FeedPlayers, showNoWifiToastIfNeeded } from "@/word/manager/feed_players";
import { VideoStatusManager } from "@/word/manager/video_status_manager";
import { VideoFeed } from "@/word/model/video_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.calls.length = 0;
  // The pool belongs to the module, so players left over would count among the three of the next
  // test.
  onTestFinished(() => FeedPlayers.clear());
});

/**
 * Each call makes a new object, and the pool goes by the object: four items with one videoId take
 * four places.
 */
const itemOf = (videoId: string) => Object.assign(new VideoFeed(), { videoId });
const countOf = (method: string) => phone.calls.filter((call) => call.method === method).length;

test("the fourth player takes the place of the one that nobody asked for", async () => {
  const [first, second, third, fourth] = Array.from({ length: 4 }, () => itemOf("feed-rain"));
  const open = (item: VideoFeed) => FeedPlayers.open(item, () => {});
  for (const item of [first, second, third]) open(item!);
  // This lookup is itself a request and makes first the newest, which leaves second as the oldest
  // when the fourth comes.
  const kept = FeedPlayers.find(first);
  open(fourth!);
  expect(FeedPlayers.find(first)).toBe(kept);
  expect(open(first!)).toBe(kept);
  expect(FeedPlayers.find(second)).toBeUndefined();
  await expect.poll(() => countOf("dispose")).toBe(1);

  FeedPlayers.clear({ keepItem: first });
  expect([first, third, fourth].map((item) => FeedPlayers.find(item))).toEqual([
    kept,
    undefined,
    undefined,
  ]);
  // One dispose came from the fourth player's arrival, two more come from clear, for third and
  // fourth.
  await expect.poll(() => countOf("dispose")).toBe(3);
});

class Feed extends VideoStatusManager {
  isVideoShow = true;
  updateCurrentPage = () => {};

  constructor(public currentVideo: VideoFeed) {
    super();
  }

  open = (item: VideoFeed) => this.openPlayer(item, () => {});
}

test("a film plays while its feed is shown, until the learner pauses it", async () => {
  const item = itemOf("feed-rain");
  const feed = new Feed(item);
  onTestFinished(() => feed.doOnListShowEvent(false));
  const player = feed.open(item);
  const becomes = (state: string) => expect.poll(() => player.value.playbackState).toBe(state);
  await expect.poll(() => player.value.duration).toBeDefined();
  expect(countOf("play")).toBe(0);
  feed.doOnListShowEvent(true);
  await becomes("playing");
  feed.togglePlayState();
  await becomes("paused");
  // Hiding the feed and showing it again ends the learner's pause.
  feed.doOnListShowEvent(false);
  feed.doOnListShowEvent(true);
  await becomes("playing");

  const next = feed.open(itemOf("feed-weekend"));
  feed.currentVideo = itemOf("feed-market");
  phone.calls.length = 0;
  const current = feed.open(feed.currentVideo);
  await expect.poll(() => current.value.playbackState).toBe("playing");
  const orders = phone.calls.map(({ method }) => method);
  expect(orders.indexOf("configResolution")).toBeLessThan(orders.indexOf("play"));
  // Waits until the other film has loaded, so "stopped" means that it was held back and not that
  // it was slow.
  await expect.poll(() => next.value.duration).toBeDefined();
  expect(next.value.playbackState).toBe("stopped");
});

test("a feed that leaves late does not end what the next one has begun", () => {
  const [former, next] = [new Feed(itemOf("feed-rain")), new Feed(itemOf("feed-rain"))];
  onTestFinished(() => next.doOnListShowEvent(false));
  const cancel = vi.spyOn(VideoPlayManager.instance, "cancelNetworkDetection");
  former.doOnListShowEvent(true);
  next.doOnListShowEvent(true);
  // Forgets the calls that showing the feeds made, so that only the late leave is looked at.
  cancel.mockClear();
  former.doOnListShowEvent(false);
  expect([former.listShown, next.listShown]).toEqual([false, true]);
  expect(cancel).not.toHaveBeenCalled();
});

test("the learner is told once that films use mobile data", async () => {
  const toast = vi.spyOn(QZToast, "showToast").mockReturnValue();
  onTestFinished(() => void phone.network("wifi"));
  await showNoWifiToastIfNeeded();
  expect(toast).not.toHaveBeenCalled();
  phone.network("mobile");
  // Both calls get past the first check before either knows the setting, so it is the check after
  // the await that stops a second toast.
  await Promise.all([showNoWifiToastIfNeeded(), showNoWifiToastIfNeeded()]);
  expect(toast).toHaveBeenCalledTimes(1);
});

test("nothing is fetched twice ahead of its play", async () => {
  preloadByVideoId("word-dream", { preloadSize: 10_240 });
  preloadByVideoId("");
  await preloadVideo("word-dream");
  await preloadVideo("feed-rain");
  const sent = phone.calls.filter(({ method }) => method === "preloadByVideoIdAndUrls");
  // The later request for word-dream is not sent, although the size it would have had is larger
  // than the first one's.
  expect(sent.map(({ args }) => args)).toMatchObject([
    { videoId: "word-dream", preloadSize: 10_240 },
    { videoId: "feed-rain", preloadSize: 1_048_576 },
  ]);
});
