import type { FeedEnvelope, FeedItem } from "@/channels/service/feed_item";
import type { Id } from "@/channels/service/values";

interface Heart {
  /** The id of the feed's item. */
  group_id?: Id;
  /** Who has made it; empty where that is not known. */
  video_uid: Id;
}

/** The feed of short films, among which there are word cards, and the hearts that they get. */
export interface ShortVideosRoutes {
  /** The next ones, of which there is no end. */
  "GET /api/feed/mirelo_smallvideo/v1/": {
    args: { category: "mirelo_smallvideo"; aid: number };
    data: FeedItem[];
    beside: FeedEnvelope;
  };
  "POST /ugc/video/v1/digg/digg/": { args: Heart; beside: { message: "success" } };
  "POST /ugc/video/v1/digg/cancel/": { args: Heart; beside: { message: "success" } };
  /** What the learner has given her heart to, the last one first. */
  "GET /qz_course/v1/digg_info": {
    args: {
      /** 0 asks for the number, 1 for a page as well. */
      req_type: number;
      page_size?: number;
      offset?: number;
      list_order?: number;
    };
    data: { amount: number; videos?: FeedItem[] | null };
  };
}
