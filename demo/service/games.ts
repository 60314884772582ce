import type { GamesRoutes } from "@/channels/service/games";
import { dialogueOf, type Topic } from "./content/topic_category";
import { failure, success } from "./envelope";
import { serve } from "./serve";
import { Table } from "./store";
import {
  allTopics,
  categoryOf,
  findTopic,
  finishTopic,
  levelOf,
  progressIn,
} from "./topic_progress";
import { learnerOf } from "./topics";

interface Game {
  readonly id: string;
  learner: string;
  topic: string;
  role: string;
  /** The lines that were read well. */
  passed: ReadonlySet<number>;
  /** How much help the learner had at most, from 1, the whole text, to 3, none of it. */
  tips: number;
}

const games = new Table<Game>("games", () => []);

/** Takes note of how a line of a game was read. */
export function countReading(id: string, line: number, tips: number, isPassed: boolean): void {
  const game = games.get(id);
  if (!game) return;
  const passed = isPassed ? new Set([...game.passed, line]) : game.passed;
  games.put({ ...game, passed, tips: Math.min(game.tips, tips) });
}

/** Dialogues that are read for a star. */
export const gameRoutes = serve<GamesRoutes>({
  "POST /api/v1/game/start": async (context) => {
    const body = await context.req.json<Record<string, string>>();
    const { topic_id: topic = "", dialogue_role: role = "" } = body;
    if (!findTopic(topic)) return failure(context, 1012, "没有这个主题");
    const id = crypto.randomUUID();
    games.put({ id, learner: learnerOf(context), topic, role, passed: new Set(), tips: 3 });
    return success(context, { id });
  },
  "POST /api/v1/game/end": async (context) => {
    const { game_id: id = "" } = await context.req.json<Record<string, string>>();
    const game = games.get(id);
    const topic = findTopic(game?.topic);
    if (!game || !topic) return failure(context, 1013, "对话已结束");
    games.delete(id);
    const { learner, role, passed, tips } = game;
    const own = dialogueOf(topic).flatMap(({ Role }, index) => (Role === role ? [index] : []));
    if (!own.every((line) => passed.has(line))) return success(context, {});

    const level = levelOf(learner);
    const star = finishTopic(learner, topic.id, role, tips);
    const newLevel = levelOf(learner);
    const starOf = ({ id: each }: Topic) => progressIn(learner, each)?.star ?? 0;
    const scene = categoryOf(topic.id)?.topics ?? [];
    return success(context, {
      star,
      topic_star: starOf(topic),
      next_topic_id: allTopics[allTopics.indexOf(topic) + 1]?.id,
      // A scene is as well known as the least of its topics.
      topic_group_star: Math.min(...scene.map(starOf)),
      ...(newLevel > level && { upgrade_level: newLevel }),
    });
  },
});
