/*
 * Sends short videos in batches of five and keeps what each learner likes. Loading the module
 * fills `items` with a function per id that makes the feed item, for clips and word cards alike.
 * Both the feed and the list of liked videos fetch from it through `shownTo`, which adds the
 * learner's own like. Likes go into a table, while the place in the feed is only in memory and
 * starts over with the program.
 */
import type { Context } from "hono";
import type { FeedContent, FeedItem } from "@/channels/service/feed_item";
import type { ShortVideosRoutes } from "@/channels/service/short_videos";
import { type Film, films } from "./content/films";
import { wordBooks } from "./content/word_books";
import { courseCards } from "./courses";
import { success, successWithoutCode } from "./envelope";
import { nowMs } from "./now";
import { people } from "./people";
import { serve } from "./serve";
import { Table } from "./store";
import { feedItemOf, filmOf, idOf } from "./word_cards";
import { learnerOf } from "./word_learners";

interface Clip {
  id: string;
  film: Film;
  title: string;
  likes: number;
  /** The course that it is taken from. */
  course?: string;
}

/**
 * Ids come from the place in the list, 700100 for the first and 700108 for the last. Likes are
 * stored by id, so new clips belong at the end: one put in between would hand the likes of those
 * after it to their neighbours.
 */
const clips: readonly Clip[] = [
  { film: films.market, title: "菜市场英语：苹果怎么卖？", likes: 1280 },
  { film: films.hello, title: "第一次见面，别只会 How are you", likes: 356, course: "13" },
  { film: films.rain, title: "出门前看一眼天，再说这一句", likes: 842 },
  { film: films.coffee, title: "点一杯拿铁要几句话？", likes: 15_600, course: "12" },
  { film: films.weekend, title: "周五下午最想听到的一句话", likes: 9_999 },
  { film: films.airport, title: "找不到登机口？先深呼吸", likes: 2_310, course: "11" },
  { film: films.price, title: "砍价之前，先会问价", likes: 77, course: "11" },
  { film: films.weather, title: "英国同事每天都要说的一句", likes: 530, course: "12" },
  { film: films.free, title: "约朋友出门，从这句开始", likes: 64, course: "12" },
].map((clip, index) => ({ ...clip, id: String(700_100 + index) }));

/**
 * The learner is part of the key, so liking a video twice writes the same row, with a newer
 * `time`.
 */
interface Like {
  /** "<learner>/<video>" */
  readonly id: string;
  learner: string;
  video: string;
  time: number;
}

const likes = new Table<Like>("video_likes", () => []);

/**
 * Undefined for a clip without a course or with an unknown one. The three values are JSON texts
 * inside the item, which `itemOf` turns into JSON once more.
 */
function courseOf({ course }: Clip) {
  const card = courseCards.find(({ id }) => id === course);
  if (!card) return undefined;
  const { name, avatar: avatar_url } = card.teacher;
  return {
    course: JSON.stringify({ id: card.id, name: card.course.name }),
    lesson: JSON.stringify({ id: card.first_lesson }),
    teacher: JSON.stringify({ name, avatar_url }),
  };
}

/** A clip as an item of a feed. What belongs to a course says so in `service_info`. */
function itemOf(clip: Clip): FeedItem {
  const { id, film, title, likes: diggs } = clip;
  const maker = people.get(film.speaker);
  const info = { name: maker?.nickname, avatar_url: maker?.avatar, origin_user_id: film.speaker };
  const qz_data = courseOf(clip);
  // `shownTo` searches the JSON for `digg_count` directly followed by `user_digg`, so keep these
  // two in this order and side by side.
  const item: FeedContent = {
    id,
    log_pb: { impr_id: `clip-${id}` },
    raw_data: {
      title,
      action: { digg_count: diggs, user_digg: 0 },
      user: { info },
      ...filmOf(film, film.id),
      ...(qz_data && { service_info: { qz_data } }),
    },
  };
  return { content: JSON.stringify(item) };
}

const [book] = wordBooks;
const [word, dailyWord] = book?.words.filter(({ film }) => film) ?? [];

/** What the feed sends, by its id. */
const items = new Map<string, () => FeedItem>();
// The order of insertion is the order of the feed: one word card comes before the second clip and
// one before the fourth, which makes eleven items when both words exist.
for (const [index, clip] of clips.entries()) {
  if (book && word && index === 1) items.set(idOf(book, word), () => feedItemOf(book, word));
  if (book && dailyWord && index === 3) {
    items.set(idOf(book, dailyWord), () => feedItemOf(book, dailyWord, { isDaily: true }));
  }
  items.set(clip.id, () => itemOf(clip));
}

/** As the learner sees it: her like is counted. */
function shownTo(learner: string, id: string): FeedItem[] {
  const item = items.get(id)?.();
  if (!item) return [];
  if (!likes.get(`${learner}/${id}`)) return [item];
  // A clip with 356 likes is sent as 357 with `user_digg` 1; the number in `clips` stays as it is.
  const counted = item.content.replace(
    /"digg_count":(\d+),"user_digg":0/,
    (_, count) => `"digg_count":${Number(count) + 1},"user_digg":1`,
  );
  return [{ content: counted }];
}

const batchSize = 5;
/** How many batches each learner has seen. */
const seen = new Map<string, number>();

async function like(context: Context, liked: boolean) {
  const { group_id: video = "" } = await context.req.parseBody<Record<string, string>>();
  const learner = learnerOf(context);
  const id = `${learner}/${video}`;
  if (liked) likes.put({ id, learner, video, time: nowMs() });
  else likes.delete(id);
  return successWithoutCode(context, {});
}

/** The feed of short videos, and which of them a learner likes. */
export const shortVideos = serve<ShortVideosRoutes>({
  "GET /api/feed/mirelo_smallvideo/v1/": (context) => {
    const learner = learnerOf(context);
    const batch = seen.get(learner) ?? 0;
    seen.set(learner, batch + 1);
    const ids = [...items.keys()];
    // With eleven items the third batch takes places 10, 0, 1, 2 and 3: the remainder leads back
    // to the start.
    const place = (index: number) => ids[(batch * batchSize + index) % ids.length] ?? "";
    const data = Array.from({ length: batchSize }, (_, index) => shownTo(learner, place(index)));
    return successWithoutCode(context, data.flat());
  },
  "POST /ugc/video/v1/digg/digg/": (context) => like(context, true),
  "POST /ugc/video/v1/digg/cancel/": (context) => like(context, false),
  "GET /qz_course/v1/digg_info": (context) => {
    const { req_type, offset = "0", page_size = "18" } = context.req.query();
    const learner = learnerOf(context);
    // Likes for ids that `items` does not know are left out, so `amount` agrees with the videos
    // that can be shown.
    const liked = likes
      .all()
      .filter((each) => each.learner === learner && items.has(each.video))
      .sort((a, b) => b.time - a.time);
    const amount = liked.length;
    if (req_type === "0") return success(context, { amount });
    const page = liked.slice(Number(offset), Number(offset) + Number(page_size));
    const videos = page.flatMap(({ video }) => shownTo(learner, video));
    return success(context, { amount, videos });
  },
});
