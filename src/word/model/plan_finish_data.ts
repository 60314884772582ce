import { asBool, asInt, asList, asText, isMap, parseJson } from "@/toolkit/json";
import type { PlanRedPacket } from "@/word/model/plan_red_packet";
import { VideoFeed } from "@/word/model/video_feed";

/** What is stored of the page. */
const storedKeys = [
  "bookId",
  "bookTag",
  "times",
  "days",
  "todayCount",
  "totalLearntCount",
  "bookWordCount",
  "buttonText",
  "hasFinishAll",
  "pushTime",
  "dailyCount",
  "totalScholarship",
  "learnType",
  "reviewCnt",
  "totalReviewCount",
] as const;

type Values = Pick<PlanFinishData, (typeof storedKeys)[number] | "onButtonClick" | "redPackets">;

/** The page that ends a day's plan or a round of review, as an item of the book's feed. */
export class PlanFinishData extends VideoFeed {
  bookId: number | undefined;
  bookTag: string | undefined;
  /** How often the plan was met today, or the number of the review round. */
  times: number | undefined;
  days: number | undefined = 10;
  todayCount: number | undefined = 30;
  totalLearntCount: number | undefined = 300;
  totalReviewCount: number | undefined;
  bookWordCount: number | undefined = 3000;
  buttonText: string[] | undefined;
  hasFinishAll: boolean | undefined;
  dailyCount: number | undefined;
  pushTime: string | undefined;
  totalScholarship: number | undefined;
  learnType: number | undefined;
  /** The words of a review round. */
  reviewCnt: number | undefined;
  /** Absent, as the packets, once the page has been stored. */
  onButtonClick: ((index: number) => void) | undefined;
  redPackets: PlanRedPacket[] | undefined;
  /** How many of them the learner has opened. */
  openedPackets = 0;
  fromCache = false;

  constructor(values: Partial<Values> = {}) {
    super();
    Object.assign(this, values);
  }

  /** Throws when the text holds no object. */
  static fromJsonString(this: void, text: string): PlanFinishData {
    const json = parseJson(text);
    if (!isMap(json)) throw new TypeError("The stored page is no object");
    const data = new PlanFinishData({
      bookId: asInt(json.bookId),
      bookTag: asText(json.bookTag),
      times: asInt(json.times) ?? 1,
      days: asInt(json.days),
      todayCount: asInt(json.todayCount),
      totalLearntCount: asInt(json.totalLearntCount),
      bookWordCount: asInt(json.bookWordCount),
      buttonText: asList(json.buttonText, asText),
      hasFinishAll: asBool(json.hasFinishAll),
      pushTime: asText(json.pushTime),
      dailyCount: asInt(json.dailyCount),
      totalScholarship: asInt(json.totalScholarship),
      learnType: asInt(json.learnType),
      reviewCnt: asInt(json.reviewCnt),
      totalReviewCount: asInt(json.totalReviewCount),
    });
    data.fromCache = true;
    return data;
  }

  toJsonString(): string {
    return JSON.stringify(Object.fromEntries(storedKeys.map((key) => [key, this[key] ?? null])));
  }
}
