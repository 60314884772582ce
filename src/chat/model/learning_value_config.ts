import type { DataFrom } from "@/channels/service/route";
import type { CardScores, PracticeScores, StatusName } from "@/channels/service/study";
import { asInt, asList, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";

const usualScore = 80;

/** A state of topics, and what it is called. */
export interface TopicStatus {
  status: number;
  text: string;
}

/** Which scores are good enough, and what the states of topics are called. */
export class LearningValueConfig {
  topicInfo: TopicStatus[] = [];
  practicedTopicInfo: TopicStatus[] = [];
  /** From here on a reading moves the deck on. */
  wordSkipDisplayScoreThreshold = usualScore;
  sentenceSkipDisplayScoreThreshold = usualScore;
  /** From here on a word or sentence needs no more practice. */
  wordOfflineScoreThreshold = usualScore;
  sentenceOfflineScoreThreshold = usualScore;

  /** Throws where something is there that cannot be read. */
  static fromJson(this: void, json: DataFrom<"GET /qz_study/v1/config">): LearningValueConfig {
    const config = new LearningValueConfig();
    config.topicInfo = statusesOf(json.topic_info);
    config.practicedTopicInfo = statusesOf(json.study_topic_info);
    const skip = groupOf<CardScores>(json.skip_display_threshold);
    const remove = groupOf<PracticeScores>(json.remove_score_threshold);
    config.wordSkipDisplayScoreThreshold = asInt(skip.word_score) ?? usualScore;
    config.sentenceSkipDisplayScoreThreshold = asInt(skip.sentence_score) ?? usualScore;
    config.wordOfflineScoreThreshold = asInt(remove.word) ?? usualScore;
    config.sentenceOfflineScoreThreshold = asInt(remove.sentence) ?? usualScore;
    return config;
  }
}

function statusesOf(json: unknown): TopicStatus[] {
  const read = (entry: unknown) => {
    const fields = fieldsOf<StatusName>(entry);
    const [status, text] = [asInt(fields.Status), asText(fields.text)];
    return status === undefined || text === undefined ? undefined : { status, text };
  };
  const statuses = asList(json ?? [], read);
  if (!statuses) throw new TypeError("The states are no list");
  return statuses;
}

function groupOf<Scores extends object>(json: unknown): Unread<Scores> {
  const group = json ?? {};
  if (!isMap<Scores>(group)) throw new TypeError("The scores are no object");
  return group;
}
