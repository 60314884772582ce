import type { DataFrom } from "@/channels/service/route";
import type { DailyReward, PointsToday } from "@/channels/service/rtc";
import { asInt, asList, asText, isMap, type Unread } from "@/toolkit/json";

/** A reward that the learner can reach today. */
export class CreditAwardLevel {
  level: string | undefined;
  amount: number | undefined;
  /** "0" once the level is reached. */
  needChatCount: string | undefined;

  static fromJson(this: void, json: unknown): CreditAwardLevel | undefined {
    if (!isFilled<DailyReward>(json)) return undefined;
    const level = new CreditAwardLevel();
    level.level = asText(json.level);
    level.amount = asInt(json.amount);
    level.needChatCount = asText(json.need_chat_count);
    return level;
  }
}

class CreditDailyInfo {
  chatCount: string | undefined;
  bonusPoint: number | undefined;
  targets: CreditAwardLevel[] | undefined;

  static fromJson(this: void, json: unknown): CreditDailyInfo | undefined {
    if (!isFilled<PointsToday>(json)) return undefined;
    const info = new CreditDailyInfo();
    info.chatCount = asText(json.chat_count);
    info.bonusPoint = asInt(json.bonus_point);
    info.targets = asList(json.targets, CreditAwardLevel.fromJson);
    return info;
  }
}

export class CreditInfo {
  dailyInfo: CreditDailyInfo | undefined;
  /** Pictures that explain the rules. */
  attach: string[] = [];

  static fromJson(this: void, json: unknown): CreditInfo | undefined {
    if (!isFilled<DataFrom<"GET /qz_rtc/v1/my_bonus_point">>(json)) return undefined;
    const info = new CreditInfo();
    info.dailyInfo = CreditDailyInfo.fromJson(json.daily_info);
    info.attach = asList(json.attach, asText) ?? [];
    return info;
  }
}

function isFilled<T extends object>(json: unknown): json is Unread<T> {
  return isMap(json) && Object.keys(json).length > 0;
}
