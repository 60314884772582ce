import type { FilmLine } from "@/channels/service/course";
import type { Picture } from "@/channels/service/im";
import type { Id } from "@/channels/service/values";

/** A word card or a short film, in whatever list it comes. */
export interface FeedItem {
  /** A `FeedContent`, as JSON. */
  content: string;
}

/** What stands beside the items of a feed. */
export interface FeedEnvelope {
  message: "success";
  /** False at its end. */
  has_more?: boolean;
}

export interface FeedContent {
  id: Id;
  /** Comes back in reports. */
  log_pb?: { impr_id?: string };
  raw_data: FeedData;
}

export interface FeedData {
  title?: string;
  /** Its hearts. `user_digg` is 1 when one of them is the learner's. */
  action?: { digg_count: number; user_digg: number };
  /** Who has made it, where there is no `service_info`. */
  user?: { info: FeedAuthor };
  service_info?: ServiceInfo;
  /** A word card can do without. */
  video?: FeedFilm;
  /** The first one shows until the film does. */
  large_image_list?: Picture[];
  /** Comes back in reports. */
  group_source?: number;
}

export interface FeedAuthor {
  name?: string;
  avatar_url?: string;
  origin_user_id?: Id;
}

export interface FeedFilm {
  video_id: string;
  width: number;
  height: number;
  /** In seconds. */
  duration?: number;
  /** Shows where `large_image_list` has none. */
  origin_cover?: { url_list: string[] };
}

/** What makes a film more than that: a word card, or the course that it is taken from. */
export interface ServiceInfo {
  qz_data?: ServiceData;
  /** Only where there is no `qz_data`. */
  qz_tivvo_data?: Pick<ServiceData, "ezf_word">;
}

/** All are JSON. Where there is no word, the last three are needed: else the film does not show. */
export interface ServiceData {
  /** A `DailyWordCard`. */
  daily_word?: string;
  /** A `WordCard`, as the next one. */
  ezf_word?: string;
  ezf_recommend?: string;
  /** `{ id, name }` */
  course?: string;
  /** `{ id }` */
  lesson?: string;
  /** `{ name, avatar_url }` */
  teacher?: string;
}

export interface CardOption {
  text: string;
  /** How many learners have chosen it. */
  count?: number;
}

/** A question on a word. */
export interface CardQuestion {
  /** 1 shows the word, 2 its meaning, 3 lets hear it, 4 shows a sentence with it. */
  exercise_type: number;
  /** The meaning, or the sentence. */
  exercise_title?: string;
  /** The first one is right; the app mixes them. */
  options: CardOption[];
}

export interface WordExample {
  English: string;
  Chinese: string;
}

interface WordFacts {
  vocabulary: string;
  phonetic?: string;
  /** Of the sound; empty without one. */
  audio_id?: string;
  /** Its meanings. */
  basic_explains?: string[];
  example?: WordExample;
  /** "1", or none, begins with the question, all else with the film. */
  question?: string;
  /** "1" is a word to review, "0" a new one. */
  review?: string;
  /** Its place in the feed of its book, from 2 on: by it the next cards are asked for. */
  offset?: Id;
  /** 2 and 3 are short films, with their title below the word; others have been cut out of long ones. */
  source?: number;
  /** Takes the title's place. */
  push_text?: string;
}

export interface WordCard extends WordFacts, CardQuestion {
  /** All questions on the word, each of another type: a review lets her choose. */
  exercises?: CardQuestion[];
  /** The feed asks for the word once more with each of these `exercises`, four at most. */
  extra_exercise_type?: number[];
  /** What is said in the film. */
  subtitle?: FilmLine[];
}

/** The word of a day. */
export interface DailyWordCard extends WordFacts {
  /** By this the word is known when it is answered. */
  id: Id;
  options: CardOption[];
  /** The place of the right option. */
  right_answer: number;
  /** What shows in place of the word until that is learnt. */
  word?: string;
}
