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
  if (Number.isNaN(date.getTime())) return "";
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join("-");
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()];
  return `${day}  ${time.map((part) => String(part).padStart(2, "0")).join(":")}`;
}
