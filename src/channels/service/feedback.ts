export interface FeedbackPictureFields {
  image_url?: string;
  image_width?: number;
  image_height?: number;
}

/** What a learner has written, or an answer. One picture is in fields of its own. */
export interface FeedbackEntry extends FeedbackPictureFields {
  /** Grows. */
  id: number;
  /** 0 is the learner's, 1 an answer. */
  type: number;
  content: string;
  /** In seconds since the epoch. */
  pub_date: string;
  /** 1: the pictures are in `image_list`. */
  multi_image?: number;
  image_list?: FeedbackPictureFields[];
}

export interface UploadAnswer {
  width: number;
  height: number;
  /** The first one counts. */
  url_list: { url: string }[];
}

/** A picture as its upload was answered. */
export interface UploadedPicture {
  image_uri?: string;
  image_width: number | null;
  image_height: number | null;
}

/** What learners write to the makers, and the answers. */
export interface FeedbackRoutes {
  /** A form with a picture. */
  "POST /feedback/image/v1/upload/": {
    args: { image: Uint8Array; watermark: string };
    data: UploadAnswer;
    beside: { message: "success" };
  };
  "POST /feedback/1/post_message/": {
    /** A single picture has its fields here. */
    args: Partial<UploadedPicture> & {
      content: string;
      /** How to reach her, in her words. */
      contact: string;
      /** "0" with one picture, "1" with several. */
      multi_image?: string;
      /** JSON: several pictures. */
      image_list?: string;
    };
    beside: { message: "success" };
  };
  /** The latest first. */
  "GET /feedback/2/list/": {
    args: { count?: number };
    data: FeedbackEntry[];
    beside: {
      message: "success";
      /** What everybody is told at first. */
      default_item?: FeedbackEntry;
    };
  };
}
