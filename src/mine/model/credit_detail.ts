import { asInt, asList, asText, isMap } from "@/toolkit/json";

export class CreditDetailItem {
  name: string | undefined;
  /** Points, or fen for a withdrawal. */
  amount = 0;
  /** In seconds since the epoch. */
  timestamp: number | undefined;

  /** Undefined for an entry that does not say of how much it was. */
  static fromJson(this: void, json: unknown): CreditDetailItem | undefined {
    if (!isMap(json)) return undefined;
    const amount = asInt(json.amount);
    if (amount === undefined) return undefined;
    const item = new CreditDetailItem();
    item.name = asText(json.name);
    item.amount = amount;
    item.timestamp = asInt(json.timestamp);
    return item;
  }
}

/** The points of one day. */
export class CreditDetail {
  /** In seconds since the epoch. */
  date = 0;
  bonusPoint: CreditDetailItem[] | undefined;

  static fromJson(this: void, json: unknown): CreditDetail | undefined {
    if (!isMap(json)) return undefined;
    const date = asInt(json.date);
    if (date === undefined) return undefined;
    const detail = new CreditDetail();
    detail.date = date;
    detail.bonusPoint = itemsOf(json.bonus_point);
    return detail;
  }
}

export class CreditWithdrawDetail {
  /** In fen. */
  total = 0;
  details: CreditDetailItem[] | undefined;

  static fromJson(this: void, json: unknown): CreditWithdrawDetail {
    const detail = new CreditWithdrawDetail();
    if (!isMap(json)) return detail;
    detail.details = itemsOf(json.details)?.filter(({ timestamp }) => timestamp !== undefined);
    const sum = detail.details?.reduce((fen, { amount }) => fen + amount, 0);
    detail.total = asInt(json.total) ?? sum ?? 0;
    return detail;
  }
}

function itemsOf(json: unknown): CreditDetailItem[] | undefined {
  const items = asList(json, CreditDetailItem.fromJson);
  return items?.length ? items : undefined;
}
