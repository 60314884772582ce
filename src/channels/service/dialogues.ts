import type { RedPacket } from "@/channels/service/red_packet";
import type { Id } from "@/channels/service/values";

/** A line of a dialogue. */
export interface Line {
  English: string;
  Chinese?: string;
  /** Who says it: "A" or "B". */
  Role: string;
  /** How long it takes to say. */
  Duration?: number;
  /** The id of its audio. */
  Vid?: string;
  /** The places of the words that are left out where she reads with few hints; without it the first. */
  ExcludeWordsIdx?: number[];
}

/** A topic as lessons, records and calls tell of it. */
export interface StudyTopic {
  TId: Id;
  NameCh: string;
  CId?: Id;
  /** How hard it is, by the levels of the configuration. */
  Level?: number;
  /** 1: it is marked "VIP". */
  MemberGrade?: number;
  ImageUrl?: string;
  /** The lesson to buy with it; "0" is none. */
  LessonId?: Id;
  TeacherName?: string;
  DialogueCount?: number;
  /** From 0 to 6. */
  Star?: number;
  /** 1 is locked, 2 open. */
  Status?: number;
  /** The role in which the third star is won; empty when it is free. */
  role_of_3star?: string;
  Dialogue?: Line[];
}

/** How far today's plan has come, and what the learner has now. */
export interface ChatOutcome {
  total_days: number;
  plan_chat_cnt: number;
  today_cnt: number;
  scholarship?: number;
  /**
   * With what her lines have earned, which she has seen already, and without the rest of the reply's
   * `bonus_point`: the app adds that.
   */
  bonus_point?: number;
}

export interface EndedChat {
  room_id?: string;
  scene?: number;
  /** What has ended: 0 is the call, 1 a dialogue, 2 the free chat after it. */
  category: number;
  /** Of the dialogue; none when it was not read to its end. */
  score?: number;
  /** 1: she has read it without subtitles. */
  without_subtitle: number;
  cid?: Id;
  tid?: Id;
  /** The topic's name. */
  topic?: string;
  uuid?: string;
  /** How many lines she has read well with subtitles, and how many at once without them. */
  total_sentence: number;
  sentence_without_subtitle: number;
  role?: string;
  /** 1: it cannot earn points. */
  ignore_bonus_point: number;
  /** 1: she has ended it herself. */
  initiative?: number;
}

/** What is read in a call, and what it earns. */
export interface DialoguesRoutes {
  /** The one topic to read, with its dialogue. Without `tid` the service chooses it. */
  "GET /qz_rtc/v1/dialogue": {
    args: {
      tid?: Id;
      /** "12:<id>" */
      target_user?: string;
      target_did?: Id;
      /** 1: the partner is a program. */
      target_is_robot: number;
      /** The star that she reads for, from 1 to 6. */
      star?: number;
    };
    /** The roles of a match can be missing here, those of a program cannot. */
    data: { Topics: (StudyTopic & { Dialogue: Line[] })[]; Role?: string; TargetUserRole?: string };
  };
  "POST /qz_rtc/v1/start_conversation": {
    args: { topic_id?: Id; not_first_conversation: number; with_robot: number };
    data: { can_acquire_bonus_point?: boolean };
  };
  "POST /qz_rtc/v1/end_chat": {
    args: EndedChat;
    data: {
      /** The points of this chat, those of her lines among them. */
      bonus_point?: number;
      red_packets?: RedPacket[];
      /** Without use as yet: whether she, and her partner, has read it without subtitles. */
      success_without_subtitle?: boolean;
      success_without_subtitle_target?: boolean;
      pop_window_params?: ChatOutcome;
    };
  };
  /** What one can talk about after a dialogue. */
  "GET /qz_rtc/v1/get_danmaku": {
    data: { FirstDanmaku?: string; Danmaku?: string[] };
  };
}
