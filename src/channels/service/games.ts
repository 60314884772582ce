import type { Id } from "@/channels/service/values";

/** Dialogues that are read for a star. */
export interface GamesRoutes {
  /** JSON. The lines are scored under the game's id. */
  "POST /api/v1/game/start": {
    args: {
      topic_id?: Id;
      /** 1 with a person, 2 with a program. */
      dialogue_type: number;
      /** The learner's: "A" or "B". */
      dialogue_role?: string;
    };
    data: { id: Id };
  };
  /** JSON. Stars and levels are missing where nothing was won. */
  "POST /api/v1/game/end": {
    args: { game_id: Id };
    data: {
      star?: number;
      /** Of the topic, from now on. */
      topic_star?: number;
      next_topic_id?: Id;
      /** The least star of all topics in the same category. */
      topic_group_star?: number;
      /** The new level of her English. */
      upgrade_level?: number;
      /** The headline of the result, in place of the usual one. */
      tips?: string;
    };
  };
}
