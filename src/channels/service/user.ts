/** How the learner is asked to allow notifications. */
export interface PushGuide {
  picture_url?: string;
  guide_title?: string;
  guide_content?: string;
  button_text?: string;
}

export interface PushFrequency {
  /** For how many minutes she must have used the app today. */
  min_stay_time?: number;
  /** How often she is asked at most. */
  max_toast_time?: number;
  /** In days; after each time it is one interval more. */
  interval?: number;
}

/** What the app asks for at its start. */
export interface UserRoutes {
  /** With "open_push_privilege" a `PushFrequency`, with "open_msg_push_toast" the guides. */
  "GET /qz_user/v1/config": {
    args: { key: string };
    data: PushFrequency & { android?: PushGuide; ios?: PushGuide };
  };
  "GET /qz_user/v1/update_info": {
    data: {
      /** The latest one. */
      version: string;
      /** 1: there is none to offer, 2: it can be had, 3: the app is closed without it. */
      status: number;
      desc?: string;
      /** The package, by HTTPS. Without it the phone's market opens. */
      download_addr?: string;
      /** A page. Without it that of the App Store opens. */
      ios_download_addr?: string;
      /** One or two; "立即更新" takes the version, any other declines. */
      button_text?: string[];
    };
  };
}
