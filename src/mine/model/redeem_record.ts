import { dateTimeText } from "@/common/util/date_text";
import { asText, isMap } from "@/toolkit/json";

/** A course that came by a code. */
export interface RedeemRecord {
  name: string;
  /** "2020-9-3  08:05:09" */
  redeemTime: string;
}

/** Empty for a record without a name. */
export function readRedeemRecord(json: unknown): RedeemRecord[] {
  if (!isMap(json)) return [];
  const name = asText(json.name);
  return name ? [{ name, redeemTime: timeText(Number(json.redeem_time)) }] : [];
}

function timeText(seconds: number): string {
  const date = new Date(seconds * 1000);
  return Number.isNaN(date.getTime()) ? "" : dateTimeText(date);
}
