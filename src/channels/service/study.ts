import type { Line, StudyTopic } from "@/channels/service/dialogues";
import type { Id } from "@/channels/service/values";

/** How many topics are in each state: -1 stands for all, 0 new, 1 begun, 2 mastered. */
type TopicCounts = Record<string, number>;

export interface TopicCategory {
  CId: Id;
  NameCh: string;
  NameEn?: string;
  ImageUrl?: string;
  /** How many there are, how many of them she has spoken, and how many she has mastered. */
  Topics?: number;
  Study?: number;
  Master?: number;
  Status?: TopicCounts;
}

/** A line of a dialogue as the learner has read it last. */
export interface ReadLine extends Partial<Line> {
  TopicId?: Id;
  /** Its place in the dialogue. */
  Index?: number;
  /** Up to 100. */
  Score?: number;
  /** The id of the recording. */
  AudioId?: string;
  /** The places of the words that were missed. */
  UnfamiliarWordIndexes?: number[];
}

/** A word to read aloud. */
export interface SpokenWord {
  vocabulary: string;
  phonetic?: string;
  /** In Chinese. */
  basic_explains?: string[];
  audio_id?: string;
}

export interface StatusName {
  /** One of `TopicCounts`. */
  Status: number;
  text: string;
}

export interface CardScores {
  word_score?: number;
  sentence_score?: number;
}

export interface PracticeScores {
  word?: number;
  sentence?: number;
}

interface Part {
  count: number;
  offset?: number;
}

export interface Place {
  has_more?: boolean;
  /** Where the next part begins. */
  offset?: number;
  /** How many there are in all. */
  total?: number;
}

/** What a learner has practised, and what she has still to improve. */
export interface StudyRoutes {
  "GET /qz_study/v1/category": {
    args: { rich: number };
    data: {
      /** How many sentences and words she is to practise again. */
      sentences?: number;
      words?: number;
      RecentStudy?: StudyTopic;
      CategoryList?: TopicCategory[];
      /** How many topics each level has. */
      level_cnt?: Record<string, number>;
    };
  };
  /** The topics of a category; 99998 is what she has spoken lately. */
  "GET /qz_study/v1/topic": {
    args: {
      /** 0 is all of them. */
      count: number;
      cid?: Id;
    };
    data: { Topics: StudyTopic[] | null };
  };
  "GET /qz_study/v1/topic/:id": { data: { Dialogue: ReadLine[] } };
  "GET /qz_study/v1/config": {
    data: {
      /** The names of the states of all topics, and of those that she has begun. */
      topic_info?: StatusName[];
      study_topic_info?: StatusName[];
      /** From this score on the next card comes by itself. */
      skip_display_threshold?: CardScores;
      /** From this score on there is nothing more to improve. */
      remove_score_threshold?: PracticeScores;
    };
  };
  /** What she has practised, by its state. */
  "GET /qz_study/v1/study_topic": {
    args: Part & { status: number };
    data: Place & { Topics: StudyTopic[] | null };
  };
  "GET /qz_study/v1/study_topic/count": { data: { Status: TopicCounts } };
  "GET /qz_study/v1/word": { args: Part; data: Place & { words: SpokenWord[] | null } };
  "GET /qz_study/v1/sentence": { args: Part; data: Place & { sentences: ReadLine[] | null } };
  /** By the word that was asked for. */
  "GET /qz_study/v1/dictionary": {
    args: { word: string };
    data: { words: Record<string, SpokenWord> };
  };
  /** The recording of a line, if she has read it. */
  "GET /qz_rtc/v1/audio_id": {
    args: { topic_id: Id; sentence_index: number };
    data: { audio_id?: string };
  };
}
