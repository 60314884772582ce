import type { GameTopic } from "@/channels/service/topics";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap } from "@/toolkit/json";

/** What the learner has reached in one topic. */
export class TopicInfoResponse {
  star: number | undefined;
  topCategoryName: string | undefined;
  roleOf3star: string | undefined;

  static fromJson(this: void, json: unknown): TopicInfoResponse {
    const info = new TopicInfoResponse();
    if (!isMap<GameTopic>(json)) return info;
    info.star = asInt(json.star);
    info.topCategoryName = asText(json.top_category_name);
    info.roleOf3star = asText(json.role_of_3star);
    void Alog.info("chat_http_utils", `role of 3 star:${info.roleOf3star ?? ""}`);
    return info;
  }
}
