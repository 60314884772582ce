import type { CourseCard } from "@/channels/service/course";
import type { UserCard } from "@/channels/service/im";
import type { Id } from "@/channels/service/values";

/** The learner herself. A text or a sum that is missing stays as the app knows it: "" is none. */
export interface Profile {
  user_id: Id;
  /** A name like "用户1234" is one of the service's: she is asked for her own. */
  nick_name?: string;
  avatar?: string | null;
  signature?: string;
  /** Her album, without the avatar. */
  pictures?: OwnPicture[];
  /** 0 is unknown, 1 male, 2 female. */
  gender?: number;
  /** Whom she likes to talk with; 0 is anybody. */
  prefer_gender?: number;
  /** Its midnight in China, in seconds since the epoch. */
  birthday?: number | null;
  age?: number | null;
  /** 1 is under 16: she has no calls. Without it her birthday tells, and without that she is. */
  underage?: number;
  /** Has ever paid: she keeps the tab "课程". */
  paying?: boolean;
  balance?: number;
  scholarship?: number;
  /** In points. */
  bonus_point?: number;
  /** Whether she is asked for what is missing here. */
  need_extra_info?: boolean;
  /** 1: she has completed it once, see `scene` of "update_profile". */
  complete_profile?: number;
  /** What a check has taken back: "nick_name", "signature" or "avatar". */
  reset_items?: string[];
  /** Why she may not use the app ("all") or have calls ("video_chat"), in words for her. */
  prohibition?: Record<string, string>;
  /** 1 is one of the makers, who withdraws nothing. */
  internal?: number;

  // Without use as yet.
  /** How many dialogues are left until her English is judged. */
  remain_cnt_to_judge?: number;
  new_user?: boolean;
  constellation?: number;
}

export interface OwnPicture {
  url: string;
  /** 0 is not checked yet, 1 allowed, 2 refused. */
  audit_status?: number;
}

/** A change of the balance or of the scholarship. */
export interface MoneyChange {
  /** For what: 1 is a top-up, 2 a lesson, 3 a challenge, 4 scholarship, 6 a course. */
  action?: number;
  /** In seconds since the epoch. */
  action_time: string;
  /** Below 0 when it was taken away. */
  amount: number;
  desc?: string;
  lesson_id?: Id;
  lesson_name?: string;
  course_id?: Id;
  /** Without use as yet. */
  order_id?: Id;
}

/** The learner's own data: profile, money, courses. */
export interface ProfileRoutes {
  /** Without it nobody can sign in. */
  "GET /qz_user/v1/profile": {
    /** 1 is the request of a sign-in. */
    args: { type: number };
    data: { profile: Profile } & Pick<UserCard, "user_type">;
  };
  /** What is not given stays as it is. */
  "POST /qz_user/v1/update_profile": {
    args: {
      avatar?: string;
      nickname?: string;
      signature?: string;
      /** JSON: the addresses of the album. */
      pictures?: string;
      birthday?: number;
      gender?: number;
      prefer_gender?: number;
      /** 1 completes the profile, 0 changes it. */
      scene: number;
    };
  };
  /** Forms with a picture. */
  "POST /qz_user/v1/avatar": { args: { avatar: Uint8Array }; data: { url: string } };
  "POST /qz_user/v1/upload_image": { args: { image: Uint8Array }; data: { url: string } };
  /** `bonus_point` is in points. Who is not signed in may have a balance, too. */
  "GET /qz_pay/v1/balance": {
    data: { balance: number; scholarship: number; bonus_point: number };
  };
  /** The latest first. */
  "GET /qz_pay/v1/bill": {
    data: { balance?: MoneyChange[] | null; scholarship?: MoneyChange[] | null };
  };
  "GET /qz_user/v1/bought_course": { data: { info: CourseCard[] } };
}
