import { asInt, asText, isMap } from "@/toolkit/json";

export enum FeedbackType {
  /** Written by the learner. */
  feedback,
  reply,
}

export interface FeedbackPicture {
  url: string;
  width: number;
  height: number;
}

/** An entry of the conversation between the learner and the service. */
export class FeedbackItem {
  id: number | undefined;
  type = FeedbackType.reply;
  content = "";
  pictures: FeedbackPicture[] = [];
  /** "2020年3月5日", "09:05:07" */
  dateText = "";
  timeText = "";

  static fromJson(this: void, json: unknown): FeedbackItem {
    if (!isMap(json)) throw new TypeError("An entry is no object");
    const item = new FeedbackItem();
    item.id = asInt(json.id);
    item.type = json.type === 0 ? FeedbackType.feedback : FeedbackType.reply;
    item.content = asText(json.content) ?? "";
    const pictures = json.multi_image === 1 ? json.image_list : [json];
    item.pictures = (Array.isArray(pictures) ? pictures : []).flatMap(pictureOf);
    const date = new Date(Number(json.pub_date) * 1000);
    if (Number.isNaN(date.getTime())) throw new TypeError("An entry has no date");
    item.dateText = `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日`;
    const time = [date.getHours(), date.getMinutes(), date.getSeconds()];
    item.timeText = time.map((part) => String(part).padStart(2, "0")).join(":");
    return item;
  }
}

/** A picture without a size cannot be laid out. */
function pictureOf(json: unknown): FeedbackPicture[] {
  if (!isMap(json)) return [];
  const url = asText(json.image_url);
  const width = asInt(json.image_width);
  const height = asInt(json.image_height);
  return url && width && height ? [{ url, width, height }] : [];
}
