import { Preferences } from "@/toolkit/preferences";

const keys = ["top_topic_id", "top_category_id", "top_adjust_offset", "top_topic_level"];

/** Forgets where the learner was in the list of all topics. */
export async function clearPosition(): Promise<void> {
  const preferences = await Preferences.instance();
  for (const key of keys) preferences.remove(key);
}
