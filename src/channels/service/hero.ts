import type { RedPacket } from "@/channels/service/red_packet";

// Here times are in milliseconds since the epoch, unless something else is said. Sequences count from 1.

export interface QuizEvent {
  id: number;
  /** In seconds since the epoch. */
  start_time: number;
  /** All that can be won. */
  reward: number;
  /** In whole seconds, until the result has been shown. */
  extra: { duration: number };
  /** Without use as yet. */
  num_question?: number;
}

export interface Schedule {
  /** The service's clock, in seconds since the epoch. */
  timestamp: number;
  events: QuizEvent[] | null;
}

export interface Question {
  id: number;
  text: string;
  options: string[];
  event_id: number;
  sequence: number;
  /** For answering. */
  duration: number;
  /** The right option, once it is known. */
  answer?: number;
}

export interface Players {
  online_cnt: number;
  /** Who is still in the game, and who is out. */
  hero_cnt: number;
  fail_cnt: number;
}

/** How a question was answered. */
export interface Statistics {
  /** How many players have chosen each option. */
  options: number[];
  /** Whom a revival card has saved. */
  revival_cnt: number;
  user_count: Players;
  answer?: number;
  /** Until the next question starts. */
  remain_time?: number;
}

/** Questions of earlier events. */
export interface PastQuestions {
  questions: Question[];
  /** By the question's id. */
  question_statis: Record<string, Statistics>;
  /** Until the first question of the coming event. With 3000 or less that one shows at once. */
  total_display_time?: number;
  per_question_time?: number;
}

export interface PastEvent extends PastQuestions {
  event_id: number;
  event_name: string;
  /** From the end of a question to the start of the next one. */
  extra_time?: number;
  /** What each of the heroes got. */
  reward: number;
  /** How many heroes there were. */
  passed_cnt: number;
}

export interface PastEvents {
  /** Of these the first one plays. */
  events: PastEvent[];
}

/** A film, and what players have to say. */
export interface Promotion {
  /** Of these the first one plays. */
  videos: { vid: string }[];
  broadcasts: Remark[];
}

export interface Remark {
  text: string;
  avatar?: string;
}

/** How the player stands when the questions are asked for. */
export interface Standing {
  /** She has answered an earlier question. */
  is_pre_answered: boolean;
  /** She has passed all earlier ones. */
  is_pre_passed: boolean;
  /** She has answered this one; then the rest says how. */
  is_cur_answered: boolean;
  user_answer?: number;
  answer?: number;
  is_pass?: boolean;
  is_revival?: boolean;
}

/** How far an event is, and how the player stands. */
export interface GameState {
  /** The service's clock, by which the game goes. */
  timestamp: number;
  questions: Question[];
  /** 0 before the first question. */
  cur_sequence?: number;
  /** For answering that one; 0 or less while its answer shows. */
  remain_time?: number;
  /** From the end of a question to the start of the next one. */
  extra_time?: number;
  user_count?: Players;
  answer_info?: Standing;
  /** What shows before the first question. */
  history_wrong_questions?: PastQuestions;
}

export interface Verdict {
  /** The right option. */
  answer: number;
  /** Also with a revival card. */
  is_pass: boolean;
  is_revival: boolean;
  /** For who is out. */
  red_packets: RedPacket[] | null;
}

export interface RevivalCards {
  card_count: number;
  /** Brings a card to the friend who enters it, and one to the player. */
  invitation_code: string;

  // Without use as yet.
  /** How many have come since she looked last, and when the latest one came. */
  increment_count?: number;
  create_time?: number;
}

export interface Notice {
  title: string;
  content: string;
}

interface Moment {
  /** That of the phone. */
  timestamp: number;
}

/** The live quiz, which all play at the same time. Who has not signed in can play as well. */
export interface HeroRoutes {
  /** The events that have not ended, in their order. Without any the quiz is not to be seen. */
  "GET /qz_word/v1/event": { data: Schedule };
  /**
   * All questions, or none before the start: then the app closes the quiz. It asks up to a second early,
   * and must get them.
   */
  "GET /qz_word/v1/event/:id/question": { args: Moment; data: GameState };
  /** May come again, even after the question: the first one counts, and its verdict is repeated. */
  "POST /qz_word/v1/event/:id/question/:sequence/answer": {
    args: Moment & {
      /** 100 for who has chosen none. */
      choice: number;
    };
    data: Verdict;
  };
  /** A refusal until the answer may be known. */
  "GET /qz_word/v1/event/:id/question/:sequence/statistics": { args: Moment; data: Statistics };
  "GET /qz_word/v1/event/:id/online": { data: { online_cnt: number } };
  /** What each of the heroes gets; code 5088 while that is counted. */
  "GET /qz_word/v1/event/:id/reward": { data: { reward: number } };
  /** What plays before an event: one that is over, or a film. */
  "GET /qz_word/v1/event_warm_up": {
    data: {
      history_events?: PastEvents;
      promotion_videos?: Promotion;
    };
  };
  /** What asks the learner to allow notifications. */
  "GET /qz_word/v1/text_info": { data: { push_notice: Notice } };
  /** Cards that keep a player in the game after a wrong answer. */
  "GET /qz_word/v1/card_info": { data: { revival_card_info: RevivalCards } };
}
