import { dateTimeText } from "@/common/util/date_text";
import { asInt, asText, isMap } from "@/toolkit/json";

/** One change of the balance or of the scholarship. */
export class Bill {
  /** The kind of change. */
  action: number | undefined;
  /** The local date and time, to show. */
  actionTime: string | undefined;
  desc: string | undefined;
  /** In fen; below 0 when it was taken away. */
  amount: number | undefined;
  lessonId: string | undefined;
  lessonName: string | undefined;
  courseId: string | undefined;
  orderId: string | undefined;

  static fromJson(this: void, json: unknown): Bill | undefined {
    if (!isMap(json)) return undefined;
    const seconds = asInt(json.action_time);
    if (seconds === undefined) throw new TypeError("A bill has no time");
    const bill = new Bill();
    bill.action = asInt(json.action);
    bill.actionTime = dateTimeText(new Date(seconds * 1000));
    bill.desc = asText(json.desc);
    bill.amount = asInt(json.amount);
    bill.lessonId = asText(json.lesson_id);
    bill.lessonName = asText(json.lesson_name);
    bill.courseId = asText(json.course_id);
    bill.orderId = asText(json.order_id);
    return bill;
  }
}
