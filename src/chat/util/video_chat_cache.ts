import { isSameDay } from "@/common/util/date_text";
import { learnerStore } from "@/common/util/learner";

/** As of the last `updateFirstMatchValue`. */
export const firstMatch = { ever: true, today: true };

/** Takes note of a match. */
export async function saveFirstMatchInfo(): Promise<void> {
  const store = await learnerStore();
  void store.setBool("first_match", false);
  void store.setInt("last_match_time", Date.now());
}

/** A call tells analytics how it was before its own match. */
export async function updateFirstMatchValue(): Promise<void> {
  const store = await learnerStore();
  const last = store.getInt("last_match_time");
  firstMatch.today = last === undefined || !isSameDay(last, Date.now());
  firstMatch.ever = store.getBool("first_match") ?? true;
}

/** Which card of a topic's deck was shown last. */
export async function saveDialogueSentenceIndex(topicId: string, index: number): Promise<void> {
  const store = await learnerStore();
  void store.setInt(`dialogue_sentence_index_${topicId}`, index);
}
