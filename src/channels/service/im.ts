import type { Id } from "@/channels/service/values";

export interface Picture {
  url: string;
}

/** A user as others see her. */
export interface UserCard {
  /** Digits alone. */
  user_id: Id;
  /** 0 is a learner, 1 a special one, 2 a program. */
  user_type?: number;
  /** 0 is offline, 1 online, 2 in a call. */
  online_status?: number;
  nick_name?: string;
  avatar?: string | null;
  /** 1 is male, 2 female. */
  gender?: number;
  age?: number;
  /** From 1, Aries, to 12, Pisces. */
  constellation?: number;
  signature?: string;
  pictures?: Picture[];
  paying?: boolean;
  /** Of her English, from 1 to 6; 0 is none. */
  eng_level?: number;
}

interface Users {
  user_ids: Id[];
  /** Those that stand in links, in place of the ids themselves. */
  encode_user_ids: string[];
  scene: string;
}

/** Users, friends, and what the messenger needs beside its own service. */
export interface ImRoutes {
  /** The messenger's id for who is not signed in. */
  "GET /qz_rtc/v1/im_uid": { data: { uid: Id } };
  /** Lets the caller into the messenger. */
  "GET /qz_rtc/v1/im_token": { data: { token: string } };
  /** By the ids that were asked for; who is nobody is left out. JSON. */
  "POST /qz_user/v1/users": { args: Users; data: { profiles: Record<string, UserCard> | null } };
  /** As above, but only the states. JSON. */
  "POST /qz_user/v1/query_online": {
    args: Users;
    data: { profiles: Record<string, Pick<UserCard, "online_status">> | null };
  };
  /** With `need_info` 0 a card is no more than its id. */
  "GET /qz_rtc/v1/friend": {
    args: { need_info: number };
    data: { friends: UserCard[] | null; black_list?: UserCard[] | null };
  };
  /** Asks somebody to be a friend. */
  "POST /qz_rtc/v1/friend": { args: { target_user_id: Id } };
  /** Says yes to who has asked. */
  "POST /qz_rtc/v1/friend_invite": { args: { inviter: Id } };
  /** Blocks somebody, and ends the friendship. */
  "POST /qz_rtc/v1/black_list": { args: { target_user_id: Id } };
  /** Ids with commas between them. */
  "POST /qz_rtc/v1/del_black_list": { args: { uid_list: string } };
  /** How many messages are unread: notifications say it beside the app's icon. */
  "POST /qz_rtc/v1/commit_unread": { args: { count: number } };
}
