import type { MoneyChange } from "@/channels/service/profile";
import { dateTimeText } from "@/common/util/date_text";
import { asInt, asText, isMap } from "@/toolkit/json";

/** One change of the balance or of the scholarship. */
export class Bill {
  /** The kind of change. */
  action: number | undefined;
  /** The local date and time, to show. */
  actionTime = "";
  desc: string | undefined;
  /** Below 0 when it was taken away. */
  amount = 0;
  lessonId: string | undefined;
  lessonName: string | undefined;
  courseId: string | undefined;
  orderId: string | undefined;

  /** Undefined for a bill that does not say when it was or of how much. */
  static fromJson(this: void, json: unknown): Bill | undefined {
    if (!isMap<MoneyChange>(json)) return undefined;
    const actionTime = dateTimeText(json.action_time);
    const amount = asInt(json.amount);
    if (actionTime === undefined || amount === undefined) return undefined;
    const bill = new Bill();
    bill.action = asInt(json.action);
    bill.actionTime = actionTime;
    bill.desc = asText(json.desc);
    bill.amount = amount;
    bill.lessonId = asText(json.lesson_id);
    bill.lessonName = asText(json.lesson_name);
    bill.courseId = asText(json.course_id);
    bill.orderId = asText(json.order_id);
    return bill;
  }
}
