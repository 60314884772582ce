import type { DataFrom } from "@/channels/service/route";
import type { PointsChange, PointsDay } from "@/channels/service/rtc";
import { timeOf } from "@/common/util/date_text";
import { asInt, asList, asText, isMap } from "@/toolkit/json";

export class CreditDetailItem {
  name: string | undefined;
  /** Points, or fen for a withdrawal. */
  amount = 0;
  time: Date | undefined;

  /** Undefined for an entry that does not say of how much it was. */
  static fromJson(this: void, json: unknown): CreditDetailItem | undefined {
    if (!isMap<PointsChange>(json)) return undefined;
    const amount = asInt(json.amount);
    if (amount === undefined) return undefined;
    const item = new CreditDetailItem();
    item.name = asText(json.name);
    item.amount = amount;
    item.time = timeOf(json.timestamp);
    return item;
  }
}

type Withdrawals = DataFrom<"GET /qz_rtc/v1/my_bonus_point/withdraw_detail">;

/** The points of one day. */
export class CreditDetail {
  constructor(
    readonly date: Date,
    readonly bonusPoint: CreditDetailItem[],
  ) {}

  static fromJson(this: void, json: unknown): CreditDetail | undefined {
    if (!isMap<PointsDay>(json)) return undefined;
    const date = timeOf(json.date);
    return (
      date && new CreditDetail(date, asList(json.bonus_point, CreditDetailItem.fromJson) ?? [])
    );
  }
}

export class CreditWithdrawDetail {
  constructor(
    readonly total: number,
    readonly details: CreditDetailItem[],
  ) {}

  /** Undefined for what tells neither a sum nor withdrawals. */
  static fromJson(this: void, json: unknown): CreditWithdrawDetail | undefined {
    if (!isMap<Withdrawals>(json)) return undefined;
    const details = asList(json.details, CreditDetailItem.fromJson)?.filter(({ time }) => time);
    const sum = details?.reduce((fen, { amount }) => fen + amount, 0);
    const total = asInt(json.total) ?? sum;
    return total === undefined ? undefined : new CreditWithdrawDetail(total, details ?? []);
  }
}
