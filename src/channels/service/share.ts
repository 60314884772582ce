import type { Id } from "@/channels/service/values";

/** What is shared, and with it how a friend gets to it. */
export interface SharedLink {
  /** It has a query: the app adds "&platform=…". */
  share_url: string;
  title?: string;
  subtitle?: string;
  /**
   * What is copied: "打开【Mirelo英语】", later the short link and "复制". The app that finds this in the
   * clipboard opens the link.
   */
  copy_link_text: string;
  /** Of the mini program in WeChat. */
  miniapp_path?: string;
}

/** Links to share, and what they lead to. */
export interface ShareRoutes {
  "GET /qz_course/v3/share_url": {
    args: {
      /**
       * 1 is a course, 2 a lesson, 3 a dubbing, 4 a word, 5 a finished word plan, 6 a finished
       * review, 7 the live quiz, 8 a quiz that was won, 9 its ranking, 10 a dialogue, 11 a finished
       * plan of calls, 12 what she has learned.
       */
      type: number;
      course_id?: Id;
      lesson_id?: Id;
      /** Of the word book. */
      pkg_id?: Id;
      /** 1: all of today's words are done. */
      complete?: number;
      /** Of the word's film. */
      gid?: Id;
      word?: string;
      topic_id?: Id;
      star?: number;
      event_id?: Id;
    };
    data: SharedLink;
  };
  /** Invites to a call: its link has `topic_id`, `room_id`, `inviter` and `channel`, in this order. */
  "POST /qz_rtc/v1/invite_chat_url": { data: SharedLink };
  /** What a short link ("/s/…") of the website stands for. */
  "GET /qz_course/v1/long_url": {
    args: { short_url: string };
    data: {
      /**
       * The app opens "…/coursepage?course_id=…&", "…/classpage?lesson_id=…&" and the link of an
       * invitation: something must follow the id.
       */
      long_url: string;
    };
  };
}
