import type { FeedbackEntry, FeedbackPictureFields } from "@/channels/service/feedback";
import { clockText, timeOf } from "@/common/util/date_text";
import { asInt, asList, asText, isMap } from "@/toolkit/json";

export enum FeedbackType {
  /** Written by the learner. */
  feedback,
  reply,
}

export interface FeedbackPicture {
  url: string;
  width: number | undefined;
  height: number | undefined;
}

/** An entry of the conversation between the learner and the service. */
export class FeedbackItem {
  id: number | undefined;
  type = FeedbackType.reply;
  content = "";
  pictures: FeedbackPicture[] = [];
  /** "2020年3月5日 09:05:07" */
  timeText = "";

  static fromJson(this: void, json: unknown): FeedbackItem | undefined {
    if (!isMap<FeedbackEntry>(json)) return undefined;
    const item = new FeedbackItem();
    item.id = asInt(json.id);
    item.type = json.type === 0 ? FeedbackType.feedback : FeedbackType.reply;
    item.content = asText(json.content) ?? "";
    const list = json.multi_image === 1 ? asList(json.image_list, pictureOf) : undefined;
    item.pictures = list ?? asList([json], pictureOf) ?? [];
    const time = timeOf(json.pub_date);
    if (time) {
      const day = `${time.getFullYear()}年${time.getMonth() + 1}月${time.getDate()}日`;
      item.timeText = `${day} ${clockText(time)}`;
    }
    return item;
  }
}

function pictureOf(json: unknown): FeedbackPicture | undefined {
  if (!isMap<FeedbackPictureFields>(json)) return undefined;
  const url = asText(json.image_url);
  const { image_width: width, image_height: height } = json;
  return url ? { url, width: asInt(width), height: asInt(height) } : undefined;
}
