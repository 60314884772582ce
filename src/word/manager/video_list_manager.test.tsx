/*
 * Drives the video feed against a simulated phone whose replies the tests choose, then reads the
 * feed's data, the requests sent and the analytics events logged. Each test gets a phone and a
 * feed of its own, and the feed has no pager unless one is attached. Much of the work is started
 * without being awaited, so results that come later are polled for.
 */
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { signIn } from "@/common/testing_learner";
import { FeedPlayers } from "@/word/manager/feed_players";
import { VideoListManager } from "@/word/manager/video_list_manager";
import { VideoFeed } from "@/word/model/video_feed";
import { startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const feedPath = "GET /api/feed/mirelo_smallvideo/v1/";

let phone: Phone;
let feed: VideoListManager;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
  feed = new VideoListManager();
  // A feed still shown, or players still open, would reach into the next test through state that
  // the feeds share.
  onTestFinished(() => {
    feed.doOnListShowEvent(false);
    FeedPlayers.clear();
  });
});

const itemOf = (id: number, service_info?: object) => {
  // Every item starts with 7 likes and none from the learner, which the like test counts from. The
  // content is JSON within the JSON of the reply, and an undefined service_info drops out of it.
  const action = { digg_count: 7, user_digg: 0 };
  const video = { video_id: "feed-rain", width: 540, height: 960 };
  return { content: JSON.stringify({ id, raw_data: { action, video, service_info } }) };
};

/** Each batch has three videos, and something that is none. */
function serveVideos(): void {
  // The count runs on from batch to batch, so the first brings 1 to 3 and the second 4 to 6. A
  // repeated or lost batch shows in the ids.
  let id = 0;
  phone.respond(feedPath, () => {
    const data = [itemOf(++id), {}, null, itemOf(++id), itemOf(++id)];
    return { body: { message: "success", data } };
  });
}

const ids = () => feed.data.map(({ gid }) => gid);

/** The events of these names, with what each says. */
const eventsOf = (...names: string[]) =>
  phone.calls
    .filter(({ method }) => method === "onEventV3")
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => names.includes(event))
    .map(({ event, extJsonStr }) => ({ event, ...(JSON.parse(extJsonStr) as object) }));

test("more videos come as the learner nears the end, and what is no video is left out", async () => {
  serveVideos();
  // Both calls share one request; two requests would have brought six videos.
  await Promise.all([feed.getVideoList(), feed.getVideoList()]);
  expect(ids()).toEqual(["1", "2", "3"]);
  feed.doOnListIndexChanged(1);
  await expect.poll(ids).toEqual(["1", "2", "3", "4", "5", "6"]);
  feed.doOnListIndexChanged(2);
  expect(ids()).toHaveLength(6);

  // Data that is no list makes the batch fail: the status turns to error, but the six videos
  // already here stay.
  phone.respond(feedPath, { body: { message: "success", data: "none" } });
  expect(await feed.getVideoList()).toBe(false);
  expect([feed.pageStatus, ids().length]).toEqual(["error", 6]);
});

test("another learner finds hearts of her own, also when a batch comes late", async () => {
  serveVideos();
  await feed.getVideoList();
  feed.doOnFavoriteClick();
  // This batch is asked for by the first learner and is still on its way when the second signs in.
  const late = feed.getVideoList();
  await signIn();
  feed.startOver();
  await late;
  // Three videos, not six: the late batch is dropped because its learner has gone, and only the
  // one that startOver asked for is added.
  await expect.poll(() => feed.data.length).toBe(3);
  expect(feed.data.some(({ liked }) => liked)).toBe(false);
});

test("a film that is brought while the feed has no view is the one on screen", async () => {
  serveVideos();
  await feed.getVideoList();
  const item = new VideoFeed();
  // The feed is at index 0, so the film goes to index 1. With no pager to turn the page, playVideo
  // changes the index itself.
  feed.playVideo(item);
  expect(feed.currentVideo).toBe(item);
  feed.doOnListIndexChanged(0);
  feed.doOnListShowEvent(true);
  // One impression for each step: on to index 1, back to index 0, and the feed coming on screen.
  expect(eventsOf("feed_impr").map((event) => "type" in event && event.type)).toEqual([
    "next",
    "prev",
    "next",
  ]);
});

test("a like counts at once, and stays when the service cannot be reached", async () => {
  serveVideos();
  await feed.getVideoList();
  phone.respond("POST /ugc/video/v1/digg/digg/", { status: 500 });
  feed.doOnFavoriteClick();
  // The click does not wait for its request, so the test polls until it has gone out.
  await expect.poll(() => phone.requests.at(-1)?.path).toContain("/digg/digg/");
  expect(phone.requests.at(-1)?.body).toEqual({ group_id: "1", video_uid: "" });
  expect(feed.currentVideo).toMatchObject({ liked: true, diggCount: 8 });
  feed.doOnFavoriteClick();
  await expect.poll(() => phone.requests.at(-1)?.path).toContain("/digg/cancel/");
  // The count is back at the 7 it started from: 7 + 1 - 1.
  expect(feed.currentVideo).toMatchObject({ liked: false, diggCount: 7 });
  expect(eventsOf("like")).toMatchObject([
    { type: "like", enter_from: "video", video_from: "tivvo", gid: "1" },
    { type: "cancle_like" },
  ]);
});

test("a daily word that begins the feed is left when the learner goes on", async () => {
  const options = [{ text: "雨" }, { text: "雪" }];
  // The daily word is a JSON string of its own inside the item's content, so it is encoded once
  // more than the fields around it.
  const daily_word = JSON.stringify({ id: 5, right_answer: 0, options });
  const data = [itemOf(1, { qz_data: { daily_word } }), itemOf(2), itemOf(3), itemOf(4)];
  phone.respond(feedPath, { body: { message: "success", data } });
  // The feed is shown before it has videos, so the arriving batch itself puts the first card on
  // screen and the daily word gets its impression.
  feed.doOnListShowEvent(true);
  await feed.getVideoList();
  feed.doOnListIndexChanged(1);
  const events = () => eventsOf("daily_word_impr", "daily_word_leave").map(({ event }) => event);
  await expect.poll(events).toEqual(["daily_word_impr", "daily_word_leave"]);
});
