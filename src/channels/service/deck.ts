import type { UserCard } from "@/channels/service/im";
import type { Id } from "@/channels/service/values";

/** People to meet, and what a learner thinks of them. */
export interface DeckRoutes {
  "GET /qz_rtc/v1/user_list": { args: { count: number }; data: { users: UserCard[] } };
  "POST /qz_rtc/v1/like": {
    args: { target_user_id: Id };
    data: {
      /** She has liked the caller before: now both are friends. */
      is_liked?: boolean;
      /** "12:<id>", for a call to her. */
      target_user?: string;
    };
  };
  "POST /qz_rtc/v1/dislike": { args: { target_user_id: Id } };
  /** JSON. */
  "POST /qz_user/v1/report": {
    args: {
      /** 1 from a call, else 0. */
      report_type: number;
      target_user_id: Id;
      /** Out of `report_reason`. */
      reason: readonly string[];
      description: string;
      /** The addresses of pictures. */
      attach: readonly string[];
      /** Of the call; else empty. */
      room_id: string;
    };
  };
}
