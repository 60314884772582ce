import type { Id } from "@/channels/service/values";

/** The app does without any of them, and keeps the last ones. */
export interface AppSettings {
  common_config?: {
    /** "yes": the app opens with the tab "背单词". */
    launch_in_word_tab?: string;
    /** On iPhones, "true": codes and links in the clipboard are noticed. */
    clipboard_detect?: string;
    /** On iPhones, "true": the host may be told to connect anew in a call. */
    reconnect_WS?: string;
    /** On iPhones, "yes": the host reads pictures. */
    native_decode_image?: string;
  };
  /**
   * On iPhones, 1 or missing: the App Store reviews the app. Only then top-ups are for sale, while
   * codes, red packets and scholarships are hidden.
   */
  qz_pay_config?: { review_mode_enabled?: number };
  /** "MVPay": purchases in the App Store go through the payment service. */
  qz_iap_config?: { PaySDK?: string };
  qz_ab_config?: { ab_config?: Experiments };
}

export interface Experiments {
  /** What offers a reminder in the calendar for the word plan. */
  plan_calender?: { text?: string };
  /** Of films, as the host's player numbers them. */
  video_resolution?: { wifi?: number; other?: number };
  /** After so many seconds who searches for a partner is offered a program; without it never. */
  query_machine_practice?: { time?: number };
  /** 2: the topic that was spoken last is there again after a start. */
  topic_game?: { mode?: number };
}

/** The app has a value of its own for what is missing. */
export interface CourseConfig {
  red_packet_text?: RedPacketText;
  /** Expressions: what they match is cut out of the titles of short films. */
  title_regex?: string[];
  challenge_sub_title?: string;
  /**
   * Pictures of the dubbing, whose order counts: before it, after it with a red packet, after it
   * without one, before it while the App Store reviews the app.
   */
  challenge_static_images?: Record<string, string>;
  /** By the name of a download channel. */
  download_channel?: Record<string, DownloadChannel>;
  deduction_rule?: Deduction;
  /** For what something can be reported. */
  report_reason?: string[];
  /** For how long it holds what was said of somebody's being online. */
  user_status_valid_interval?: number;
  /** Archives that a new installation fetches by Wi-Fi. */
  pre_download_resources?: string[];
  /** Without use as yet. */
  scholarship_usage?: string[];
}

export interface RedPacketText {
  /** How red packets are earned. */
  rules?: string[];
}

export interface DownloadChannel {
  /** With this dubbing its newcomers begin. */
  lesson_id?: Id;
  /** Without use as yet. */
  avatar?: string;
}

/** How much scholarship goes towards a course. */
export interface Deduction {
  /**
   * By "rate" up to a share of the price. By "minimum" what the balance lacks; without a balance all
   * but an amount.
   */
  limit_type?: "rate" | "minimum";
  /** 0.5 is half of it. */
  rate?: number;
  amount?: number;
}

/** Settings of the app, of courses and of this phone. */
export interface SettingsRoutes {
  /** The host is told all of it, for its sign-in with the phone's own number. */
  "GET /service/settings/v2/": {
    args: { app: number };
    data: { app: AppSettings };
    beside: { message: "success" };
  };
  "GET /qz_course/v1/course_config": { data: CourseConfig };
  /** What this phone has chosen, known by its id; the app sends all of it back with a change. */
  "GET /qz_user/v1/get_device_preference": { data: { is_clipboard_open?: boolean } };
  "POST /qz_user/v1/update_device_preference": { args: { is_clipboard_open: boolean } };
  /** Whether this phone gets notifications: 1 is yes, 0 no. */
  "POST /qz_user/v1/msg_push?is_open=:choice": { args: { is_open: number } };
}
