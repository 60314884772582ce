import { beforeEach, expect, onTestFinished, test } from "vitest";
import { setLearner } from "@/common/util/learner";
import { UpvoteVideoManager } from "@/mine/manager/upvote_video_manager";
import { Completer } from "@/toolkit/completer";
import { FeedPlayers } from "@/word/manager/feed_players";
import { VideoListManager } from "@/word/manager/video_list_manager";
import { VideoFeed } from "@/word/model/video_feed";
import { startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listPath = "GET /qz_course/v1/digg_info";
const cancelPath = "POST /ugc/video/v1/digg/cancel/";

let phone: Phone;
let films: UpvoteVideoManager;
/** What the service knows to be liked, the newest like first. */
let liked: string[];
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
  films = new UpvoteVideoManager();
  onTestFinished(() => FeedPlayers.clear());
  liked = Array.from({ length: 20 }, (_, index) => String(index + 1));
  phone.respond(listPath, ({ query }) => {
    const { req_type, offset, page_size } = query;
    const page = liked.slice(Number(offset), Number(offset) + Number(page_size));
    const videos = req_type === "0" ? undefined : page.map((id) => ({ content: contentOf(id) }));
    return { body: { code: 0, data: { amount: liked.length, videos } } };
  });
  phone.respond(cancelPath, ({ body }) => {
    const { group_id } = body as { group_id: string };
    liked = liked.filter((id) => id !== group_id);
    return { body: { message: "success" } };
  });
});

const contentOf = (id: string) => {
  if (id === "damaged") return "";
  const action = { digg_count: 7, user_digg: 1 };
  return JSON.stringify({ id, raw_data: { action, video: { video_id: `film-${id}` } } });
};

const ids = () => films.upvoted.map(({ gid }) => gid);

/** Opens the film at this place, and takes its like back or gives it again. */
function tapHeart(index: number): void {
  const film = films.upvoted[index];
  if (film) films.open(film);
  films.doOnFavoriteClick();
}

test("the next page follows on what is still liked", async () => {
  await Promise.all([films.count.refresh(), films.getVideoList(), films.getVideoList()]);
  expect([films.count.value, ids().length]).toEqual([20, 18]);
  tapHeart(2);
  await expect.poll(() => liked).toHaveLength(19);
  expect(films.count.value).toBe(19);
  // One that the service has not heard of does not bring a film twice.
  phone.respond(cancelPath, { status: 500 });
  tapHeart(0);
  await films.getVideoList();
  expect(ids()).toEqual(liked.slice(1));
});

test("the list ends although a liked film cannot be shown", async () => {
  liked = ["1", "2", "damaged"];
  await Promise.all([films.count.refresh(), films.getVideoList()]);
  expect([ids().length, films.hasMore]).toEqual([2, true]);
  await films.getVideoList();
  expect([ids().length, films.hasMore]).toEqual([2, false]);
});

test("the number of likes is the learner's own, also when the service is silent", async () => {
  const held = new Completer();
  phone.respond(listPath, async () => {
    await held.promise;
    return { body: { code: 0, data: { amount: 20 } } };
  });
  setLearner("anna");
  const late = films.count.refresh();
  setLearner("bella");
  held.complete();
  await late;
  expect(films.count.value).toBeUndefined();
});

test("a like that is given again comes first", async () => {
  await films.getVideoList();
  tapHeart(2);
  films.doOnFavoriteClick();
  expect(ids().slice(0, 4)).toEqual(["3", "1", "2", "4"]);
});

test("the feed learns which likes are gone, also when all pages close at once", async () => {
  const feed = VideoListManager.instance;
  feed.data = ["1", "2", "3"].map((id) => VideoFeed.fromJson(contentOf(id)));
  onTestFinished(() => void (feed.data = []));
  await films.getVideoList();
  tapHeart(1);
  films.releaseData();
  films.doOnDispose();
  expect(feed.data.map((item) => item.liked)).toEqual([true, false, true]);
  expect(feed.data[1]?.diggCount).toBe(6);
});

test("what comes for a former visit is dropped", async () => {
  const held = new Completer();
  phone.respond(listPath, async () => {
    await held.promise;
    return { body: { code: 0, data: { videos: [{ content: contentOf("99") }] } } };
  });
  const late = films.getVideoList();
  films.releaseData();
  phone.respond(listPath, { body: { code: 0, data: { videos: [] } } });
  await films.getVideoList();
  held.complete();
  expect(await late).toBe(true);
  expect(ids()).toEqual([]);
});
