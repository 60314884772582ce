import type { Context } from "hono";
import type { TopicsRoutes } from "@/channels/service/topics";
import { accountOf } from "./accounts";
import type { Topic } from "./content/topic_category";
import { topicCategories } from "./content/topics";
import { coverAddress } from "./covers";
import { success } from "./envelope";
import { serve } from "./serve";
import {
  allTopics,
  categoryOf,
  findTopic,
  isUnlocked,
  levelOf,
  progressIn,
  spokenBy,
} from "./topic_progress";

/** Who talks without an account shares one progress. */
export const learnerOf = (context: Context) => accountOf(context)?.id ?? "guest";

const status = { locked: 1, unlocked: 2 };

/** A topic as the study records tell of it. */
export function studyTopic(topic: Topic, learner: string) {
  const { star = 0, role = "" } = progressIn(learner, topic.id) ?? {};
  return {
    TId: topic.id,
    CId: categoryOf(topic.id)?.id,
    NameCh: topic.name,
    Level: topic.level,
    MemberGrade: 0,
    ImageUrl: coverAddress(topic.cover),
    LessonId: "0",
    TeacherName: "Tovin",
    DialogueCount: topic.lines.length,
    Star: star,
    Status: isUnlocked(learner, topic) ? status.unlocked : status.locked,
    role_of_3star: role,
  };
}

/** A topic as the game tells of it. */
function gameTopic(topic: Topic, learner: string) {
  const category = categoryOf(topic.id);
  const progress = progressIn(learner, topic.id);
  return {
    id: topic.id,
    name_cn: topic.name,
    category_id: category?.id,
    image_url: coverAddress(topic.cover),
    star: progress?.star ?? 0,
    status: isUnlocked(learner, topic) ? status.unlocked : status.locked,
    index: allTopics.indexOf(topic),
    top_category_name: category?.name,
    category_name: category?.name.split("·").at(-1),
    role_of_3star: progress?.role ?? "",
  };
}

/** Topics and how far the learner has come with them. */
export const topics = serve<TopicsRoutes>({
  "GET /api/v1/game/process": (context) => {
    const learner = learnerOf(context);
    const isOpen = (topic: Topic) => (progressIn(learner, topic.id)?.star ?? 0) < 2;
    const place = Math.max(allTopics.findIndex(isOpen), 0);
    const at = (index: number) => allTopics[index] && gameTopic(allTopics[index], learner);
    const topic = at(place);
    if (!topic) throw new Error("There is nothing to speak about");
    return success(context, {
      topic,
      last_topic: at(place - 1),
      next_topic: at(place + 1),
    });
  },
  "GET /api/v1/game/topic/mget": (context) => {
    const ids = context.req.query("topic_ids")?.split(",") ?? [];
    const found = ids.flatMap((id) => findTopic(id) ?? []);
    const learner = learnerOf(context);
    return success(context, Object.fromEntries(found.map((t) => [t.id, gameTopic(t, learner)])));
  },
  "GET /api/v1/game/topic/last": (context) => neighbour(context, -1),
  "GET /api/v1/game/topic/next": (context) => neighbour(context, 1),
  "GET /api/v1/game/topic/recent": (context) => {
    const learner = learnerOf(context);
    const recent = spokenBy(learner).flatMap(({ topic }) => findTopic(topic) ?? []);
    return success(
      context,
      recent.map((topic) => gameTopic(topic, learner)),
    );
  },
  "GET /api/v1/game/user_topic/get": (context) => {
    const { topic_ids: id, user_id: user = "" } = context.req.query();
    const topic = findTopic(id);
    // Partners of the demo are never behind.
    const isOpen = topic && (!accountOf(context) || user !== learnerOf(context));
    const isFree = isOpen || (topic && isUnlocked(user, topic));
    return success(context, topic ? [{ status: isFree ? status.unlocked : status.locked }] : []);
  },
  "GET /api/v1/user/info": (context) => success(context, { level: levelOf(learnerOf(context)) }),
  "GET /api/v1/top_category/list": (context) =>
    success(
      context,
      topicCategories.map(({ name }) => ({ name })),
    ),
  "GET /api/v1/top_category/topic/list": (context) => {
    const learner = learnerOf(context);
    const category = topicCategories.find(({ name }) => name === context.req.query("name"));
    if (!category) return success(context, []);
    const name = category.name.split("·").at(-1) ?? "";
    const topic_list = category.topics.map((topic) => gameTopic(topic, learner));
    return success(context, [{ name, topic_list }]);
  },
});

function neighbour(context: Context, step: number) {
  const topic = findTopic(context.req.query("topic_id"));
  const next = topic && allTopics[allTopics.indexOf(topic) + step];
  return success(context, next ? gameTopic(next, learnerOf(context)) : null);
}
