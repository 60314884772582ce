import { asInt, asList, asText, isMap } from "@/toolkit/json";

export class CreditDetailItem {
  name: string | undefined;
  /** Points, or fen for a withdrawal. */
  amount: number | undefined;
  /** In seconds since the epoch. */
  timestamp: number | undefined;

  static fromJson(this: void, json: unknown): CreditDetailItem {
    const item = new CreditDetailItem();
    if (!isMap(json)) return item;
    item.name = asText(json.name);
    item.amount = asInt(json.amount);
    item.timestamp = asInt(json.timestamp);
    return item;
  }
}

/** The points of one day. */
export class CreditDetail {
  /** In seconds since the epoch. */
  date: number | undefined;
  bonusPoint: CreditDetailItem[] | undefined;

  static fromJson(this: void, json: unknown): CreditDetail {
    const detail = new CreditDetail();
    if (!isMap(json)) return detail;
    detail.date = asInt(json.date);
    detail.bonusPoint = itemsOf(json.bonus_point);
    return detail;
  }
}

export class CreditWithdrawDetail {
  /** In fen. */
  total: number | undefined;
  details: CreditDetailItem[] | undefined;

  static fromJson(this: void, json: unknown): CreditWithdrawDetail {
    const detail = new CreditWithdrawDetail();
    if (!isMap(json)) return detail;
    detail.total = asInt(json.total);
    detail.details = itemsOf(json.details);
    return detail;
  }
}

function itemsOf(json: unknown): CreditDetailItem[] | undefined {
  const items = asList(json, CreditDetailItem.fromJson);
  return items?.length ? items : undefined;
}
