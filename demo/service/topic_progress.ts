import type { Topic } from "./content/topic_category";
import { topicCategories } from "./content/topics";
import { now } from "./now";
import { Table } from "./store";

interface Progress {
  /** The learner's id and the topic's. */
  readonly id: string;
  learner: string;
  topic: string;
  /** The highest so far, up to 6. */
  star: number;
  /** The role of the first three stars. */
  role: string | undefined;
  /** When it was spoken last, in seconds since the epoch. */
  time: number;
}

const day = 24 * 3600;

/** All topics, in the order in which they are unlocked. */
export const allTopics: readonly Topic[] = topicCategories.flatMap(({ topics }) => topics);

/** How many of them the demo's own learner has spoken. */
export const seededTopics = 8;
const seededStars = [4, 2, 3, 5, 2, 2, 3, 2];

const table = new Table<Progress>("topic_progress", () =>
  allTopics.slice(0, seededTopics).map(({ id: topic }, index) => {
    const learner = "12000001";
    const star = seededStars[index] ?? 2;
    const time = now() - (2 + 2 * (seededTopics - index)) * day;
    const role = index % 2 ? "B" : "A";
    return { id: `${learner}/${topic}`, learner, topic, star, role, time };
  }),
);

export const findTopic = (id: string | undefined) => allTopics.find((topic) => topic.id === id);

export const categoryOf = (topic: string) =>
  topicCategories.find(({ topics }) => topics.some(({ id }) => id === topic));

export const progressIn = (learner: string, topic: string) => table.get(`${learner}/${topic}`);

/** What somebody has spoken, the latest first. */
export const spokenBy = (learner: string) =>
  table
    .all()
    .filter((progress) => progress.learner === learner)
    .sort((a, b) => b.time - a.time);

/** Two stars unlock the topic after. */
export function isUnlocked(learner: string, topic: Topic): boolean {
  const before = allTopics[allTopics.indexOf(topic) - 1];
  const star = before ? (progressIn(learner, before.id)?.star ?? 0) : 2;
  return star >= 2 || progressIn(learner, topic.id) !== undefined;
}

/** The role in which the learner can earn a star; undefined while either will do. */
export function roleFor(learner: string, topic: string, star: number): string | undefined {
  const role = progressIn(learner, topic)?.role;
  if (!role || star <= 3) return role;
  return role === "A" ? "B" : "A";
}

/**
 * Takes note of a dialogue that was read to its end. `tips` tells how much of it the learner saw at
 * most, from 1, all, to 3, nothing. Answers the star that she has earned.
 */
export function finishTopic(learner: string, topic: string, role: string, tips: number): number {
  const before = progressIn(learner, topic);
  const isOther = before?.role !== undefined && before.role !== role;
  const star = isOther && before.star >= 3 ? 3 + tips : tips;
  const id = `${learner}/${topic}`;
  const best = Math.max(star, before?.star ?? 0);
  table.put({ id, learner, topic, star: best, role: before?.role ?? role, time: now() });
  return star;
}

const levels = [
  { star: 1, topics: 1 },
  { star: 2, topics: 20 },
  { star: 4, topics: 40 },
  { star: 4, topics: 80 },
  { star: 4, topics: 160 },
  { star: 6, topics: 320 },
];

/** The learner's title, from 1; 0 before the first dialogue. */
export function levelOf(learner: string): number {
  const stars = spokenBy(learner).map(({ star }) => star);
  return levels.filter(({ star, topics }) => stars.filter((each) => each >= star).length >= topics)
    .length;
}
