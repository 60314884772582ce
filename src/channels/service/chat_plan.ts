export interface Plan {
  chat_count: number;
  /** "20:30" */
  push_time?: string;
  /** 1: nothing reminds her. */
  disable_push?: number;
}

export interface PlanProgress {
  /** Calls of today. */
  today_cnt?: number;
  /** Days on which the plan was kept. */
  total_days?: number;
  has_acquired_red_packet?: boolean;
}

/** How many calls a day a learner means to have. */
export interface ChatPlanRoutes {
  "GET /qz_study/v1/study_plan": {
    data: {
      /** What a new plan is offered with. */
      default_chat_count?: number;
      /** Null, or a count of 0, for who has none: then the app makes one. */
      study_plan: Plan | null;
      study_progress?: PlanProgress;
    };
  };
  "POST /qz_study/v1/study_plan": {
    args: Plan;
  };
}
