import { KeptConfig } from "@/chat/manager/kept_config";
import { LearningValueConfig } from "@/chat/model/learning_value_config";

/** Holds which scores count as good, and the names of the topics' states. */
export const learningValueConfig = new KeptConfig({
  path: "/qz_study/v1/config",
  cacheKey: "learning_value_config",
  read: LearningValueConfig.fromJson,
});
