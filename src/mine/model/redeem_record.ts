import type { RedeemedCourse } from "@/channels/service/redeem";
import { dateTimeText } from "@/common/util/date_text";
import { asText, isMap } from "@/toolkit/json";

/** A course that came by a code. */
export interface RedeemRecord {
  courseId: string | undefined;
  name: string;
  /** "2020-9-3  08:05:09" */
  redeemTime: string;
}

/** Undefined for a record without a name or a time. */
export function readRedeemRecord(json: unknown): RedeemRecord | undefined {
  if (!isMap<RedeemedCourse>(json)) return undefined;
  const name = asText(json.name);
  const redeemTime = dateTimeText(json.redeem_time);
  return name && redeemTime ? { courseId: asText(json.course_id), name, redeemTime } : undefined;
}
