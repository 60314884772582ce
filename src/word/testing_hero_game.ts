import type { JsonMap } from "@/toolkit/json";

const words = ["apple", "bridge", "cloud", "dream", "early", "forest", "garden", "honest"];

/** What the service says of an event of short questions. The right option is always the first. */
export function heroQuestionsJson({ count = 3, ...fields }: { count?: number } & JsonMap = {}) {
  const questions = words.slice(0, count).map((word, index) => ({
    id: 100 + index,
    text: `${word} 是什么意思？`,
    options: [`${word} 的意思`, "别的意思", "没有意思"],
    event_id: 7,
    duration: 10_000,
    sequence: index + 1,
  }));
  const user_count = { online_cnt: 500, hero_cnt: 500, fail_cnt: 0 };
  return { extra_time: 3000, cur_sequence: 1, user_count, questions, ...fields };
}
