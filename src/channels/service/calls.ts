import type { Id } from "@/channels/service/values";

/**
 * Who is meant in a call: "12:<id>" is a learner, "22:<id>" somebody who has not signed in. After any
 * other number comes the id of a phone.
 */
type User = string;

/** Lets the host into a room. */
export interface RoomKey {
  ChannelId: string;
  Token: string;
  UserId: string;
}

/** A partner, and the room to meet in. */
export interface Match {
  /** A `RoomKey`, as JSON. */
  live_core_params: string;
  /** The topic's id. */
  tid?: Id;
  /** Of the call, for the records of both. */
  uuid?: string;
  user_info?: Pick<MatchedUser, "user_role">;
  target_user_info: MatchedUser;
}

export interface MatchedUser {
  user_key: User;
  /** "0" for who has signed in. */
  device_id?: string;
  nickname?: string;
  /** As in `UserCard`. */
  user_type?: string;
  /** The number of her app's version. */
  update_version_code?: string;
  user_role?: string;
  eng_level?: string;
}

/** How learners find each other, and what they tell each other in a call. */
export interface CallsRoutes {
  /** Begins a search, or goes on with one. A partner may also be told by a message. */
  "POST /qz_rtc/v1/random_match": {
    /** Besides, 1 in the field of the condition that was chosen, one of `match_rule`. */
    args: {
      /** 0 is a new search, 1 the same one once more. */
      scene: number;
      /** Counts the requests of a search. */
      sequence: number;
      /** Empty. */
      gender: string;
      /** 1: she is to be asked before she gets another topic. */
      reconfirm: number;
      /** 1: that was her yes. */
      relay: number;
      topic_id?: Id;
    };
    /** By which the search is known from now on, as `match_timestamp`. */
    data: { timestamp?: number };
  };
  /** Nothing until somebody is found, who is then named once. */
  "GET /qz_rtc/v1/match/query": {
    args: { match_timestamp?: number };
    data: Match | { live_core_params?: "" };
  };
  "POST /qz_rtc/v1/cancel_match": { args: { match_timestamp?: number } };
  /** Calls somebody. She gets an invitation by message, and so does the caller her answer. */
  "POST /qz_rtc/v1/video_chat": {
    args: {
      target_user?: User;
      target_user_id?: Id;
      target_device_id?: Id;
      topic_id?: Id;
    };
    /** 1: she is in another call. */
    data: { in_chat?: number };
  };
  "POST /qz_rtc/v1/accept_invite": {
    args: {
      /** None for an invitation by a link. */
      room_id?: string;
      /** A `User`, or the code of her id that stands in links. */
      inviter?: string;
      /** Of the invitation. */
      scene?: number;
      topic_id?: Id;
    };
    data: {
      /** 1: the inviter still waits, and the room can be entered. */
      available: number;
      /** A `RoomKey`, as JSON. */
      live_core_params?: string;
      /** Who was given by her code is known from here alone. */
      inviter?: User;
      tid?: Id;
      /** 1: she is in another call. */
      in_chat?: number;
    };
  };
  /** Whether somebody waits on her call page. */
  "POST /qz_rtc/v1/get_in_chat_status": {
    args: { target_user_id: Id };
    data: {
      in_video_chat_page: boolean;
      /** Whether she talks to somebody there: only who is not on the page can do without. */
      in_chat?: boolean;
    };
  };
  /** Passes a message on to the partner of a call: see `CallField` in `messages.ts`. JSON. */
  "POST /qz_rtc/v1/send_message": {
    args: { target_user?: User; message_type: number; ext: Record<string, string> };
  };
  /** For friends: 0 is online, 1 offline, 2 in a call, 3 out of it, 4 the start of the app. */
  "POST /qz_rtc/v1/online_status": { args: { status: number } };
  /** While an invitation pops up no other is sent. */
  "POST /qz_rtc/v1/show_popup_window": object;
  "POST /qz_rtc/v1/close_popup_window": object;
  /** Whether who has not signed in may have calls. */
  "POST /qz_rtc/v1/can_match": { data: { can?: boolean } };
  /** Some people who could be met. */
  "GET /qz_rtc/v1/video_chat_entrance": { data: { avatars: string[] } };
}
