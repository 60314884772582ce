import type { Id } from "@/channels/service/values";

/** What points are worth, and who gets to see them. */
export interface PointsConfig {
  /** 1: points can become money. */
  withdraw_switch?: number;
  /** 0: all see their points, 1: only special learners, 2 or missing: nobody. */
  entrance_switch?: number;
  /** What a point is worth as money and as scholarship. */
  withdraw_ratio?: number;
  scholarship_ratio?: number;
  /** The least that can be withdrawn. */
  withdraw_threshold?: number;
  /** For a line that is read well, with its text and without it. */
  increase_bonus_point?: number;
  increase_bonus_point_without_subtitle?: number;
}

/** The limits of a plan of calls. */
export interface PlanLimits {
  /** Calls a day: the steps, the least and the most. */
  count_interval?: number;
  count_lower_limit?: number;
  count_upper_limit?: number;
  /** "20:30" */
  default_push_time?: string;
}

/** What can be done after a dialogue. */
export interface ButtonOffer {
  /**
   * 1 makes friends, 2 begins anew, 3 changes the topic, 4 the roles, 5 finds another partner, 7 takes
   * the topic's lesson, 8 shares, 9 goes on with a program, 10 shows the dialogue, 11 the topic before.
   */
  type: number;
  icon?: string;
  text?: string;
}

/** Whom a learner can search for. */
export interface MatchRule {
  name: string;
  /** The field of a search that is 1 then; "all" is anybody. */
  field: string;
}

export interface SearchPause {
  timeout: number;
}

/** Of a topic. */
export interface TopicLevel {
  level: number;
  level_title?: string;
}

/** A title that learners earn by speaking. */
export interface EnglishTitle {
  level?: number;
  level_title?: string;
  avg_score?: number;
  count?: number;
  desc_card?: string;
  keep_level_toast?: string;
  level_up_toast?: string;
  need_judge?: boolean;
}

export interface CallConfig {
  /** Who finds nobody searches once more, and again after each of these; then it has failed. */
  offline_match: { config?: SearchPause[] };
  /** The pause between two questions for the partner. */
  online_match: { query_cycle?: number };
  chat: {
    /** How long strangers may talk after the dialogue, and friends. */
    free_chat_time?: number;
    friend_free_chat_time?: number;

    // Without use as yet.
    prepare_timeout?: number;
    start_button_text?: string;
  };
  match_rule?: MatchRule[];
  finish_buttons_game?: ButtonOffer[];
  level_config?: TopicLevel[];
  bonus_point?: PointsConfig;
  study_plan?: PlanLimits;
  /** Without use as yet. */
  eng_level_list?: EnglishTitle[];
}

/** What points or a withdrawal were for. */
export interface PointsChange {
  name?: string;
  /** In points, below 0 when they were spent; for withdrawals in fen. */
  amount: number;
  timestamp: number;
}

export interface PointsDay {
  date: number;
  bonus_point?: PointsChange[];
}

/** What some calls on one day earn besides. */
export interface DailyReward {
  /** Its name. */
  level: string;
  /** In points. */
  amount: number;
  /** How many calls are left; "0" when it is earned. */
  need_chat_count: string;
}

export interface PointsToday {
  /** What was earned. */
  bonus_point?: number;
  targets?: DailyReward[];
  /** Without use as yet. */
  chat_count?: string;
}

/** Settings of calls, and the points that calls earn. */
export interface RtcRoutes {
  "GET /qz_rtc/v1/config": { data: CallConfig };
  "GET /qz_rtc/v1/my_bonus_point": {
    data: {
      daily_info: PointsToday;
      /** Pictures that explain the rules. */
      attach?: string[];
    };
  };
  /** The latest first. */
  "GET /qz_rtc/v1/my_bonus_point/detail": {
    args: { from: number; to: number };
    data: { details: PointsDay[] | null };
  };
  /** The latest first. */
  "GET /qz_rtc/v1/my_bonus_point/withdraw_detail": {
    data: { total: number; details?: PointsChange[] };
  };
  /** Turns all points into scholarship, and answers how much it is. */
  "POST /qz_pay/v1/exchange_scholarship": {
    args: { use_all_bonus_point: number };
    data: { scholarship: number };
  };
  /**
   * Turns points into money. Other codes than 0 may ask for more: with 3025 she confirms her phone's
   * number, with 11106 who she is, and the order is sent again with its id. With 3026 she has had her
   * three withdrawals of the day, with 3027 it is too much.
   */
  "POST /qz_pay/v1/create_withdraw_order": {
    args: {
      amount: number;
      order_id?: Id;
    };
    data: {
      /** With code 0: the page of the payment platform on which she goes on. */
      marvoll_url?: string;
      order_id?: Id;
    };
  };
}
