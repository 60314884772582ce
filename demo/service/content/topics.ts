/*
 * Joins the topic categories into one list, from which voices.ts takes each spoken line.
 */
import { foodTopics } from "./food_topics";
import { friendsTopics } from "./friends_topics";
import { homeTopics } from "./home_topics";
import { sightsTopics } from "./sights_topics";
import type { TopicCategory } from "./topic_category";
import { transportTopics } from "./transport_topics";
import { workTopics } from "./work_topics";

/**
 * The order here carries over to the dialogue part of voices.
 */
export const topicCategories: readonly TopicCategory[] = [
  friendsTopics,
  foodTopics,
  homeTopics,
  transportTopics,
  sightsTopics,
  workTopics,
];
