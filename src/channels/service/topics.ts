import type { Id } from "@/channels/service/values";

/** A topic, and how far the learner has come with it. */
export interface GameTopic {
  id: Id;
  name_cn: string;
  category_id?: Id;
  image_url?: string;
  /** From 0 to 6. */
  star?: number;
  /** 1 is locked, 2 open. */
  status?: number;
  /** Its place among all topics, from 0. */
  index?: number;
  /** The `name` of its `TopCategory`, and of its `TopicGroup`. */
  top_category_name?: string;
  category_name?: string;
  /** The role in which the third star is won; empty when it is free. */
  role_of_3star?: string;
}

export interface TopCategory {
  /** "<group>·<category>", as "生活·美食". */
  name: string;
}

export interface TopicGroup {
  name: string;
  topic_list: GameTopic[];
}

/** The topics to speak about, in their order, and the learner's way through them. */
export interface TopicsRoutes {
  /** The topic that is her next one, the first of all once there is none, and its neighbours. */
  "GET /api/v1/game/process": {
    data: {
      topic: GameTopic;
      last_topic?: GameTopic;
      next_topic?: GameTopic;
    };
  };
  /** By their ids. */
  "GET /api/v1/game/topic/mget": { args: { topic_ids: Id }; data: Record<string, GameTopic> };
  /** The one before another; null at the first. */
  "GET /api/v1/game/topic/last": { args: { topic_id?: Id }; data: GameTopic | null };
  /** The one after another; null at the last. */
  "GET /api/v1/game/topic/next": { args: { topic_id?: Id }; data: GameTopic | null };
  /** What she has spoken lately, the latest first. */
  "GET /api/v1/game/topic/recent": { data: GameTopic[] | null };
  /** Whether somebody may speak a topic. */
  "GET /api/v1/game/user_topic/get": {
    args: { topic_ids?: Id; user_id?: Id };
    data: Pick<GameTopic, "status">[];
  };
  /** The level of her English, from 1 to 6; 0 before her first dialogue. */
  "GET /api/v1/user/info": { data: { level: number } };
  "GET /api/v1/top_category/list": { data: TopCategory[] | null };
  "GET /api/v1/top_category/topic/list": { args: { name: string }; data: TopicGroup[] | null };
}
