/*
 * Reports two steps of paying through `onQZEvent`, turning the app's field names into the
 * snake_case keys of `extMap`.
 */
import type { CourseDetail } from "@/common/model/course_detail";
import { onQZEvent } from "@/common/util/applog";
import { PayPlatform } from "@/pay/model/pay_platform";

interface Charge {
  amount: number;
  payPlatform: PayPlatform;
  enterFrom: string;
  result: string;
  stayTime: number;
}

export const PayEventUtil = {
  confirmCharge({ amount, payPlatform, enterFrom, result, stayTime }: Charge): void {
    // Every platform but `aliPay` is reported as "wechat".
    const payway = payPlatform === PayPlatform.aliPay ? "alipay" : "wechat";
    onQZEvent("confirm_charge", {
      extMap: { enter_from: enterFrom, payway, amount, result, stay_time: stayTime },
    });
  },

  clickOrderNow(enterFrom: string, detail?: CourseDetail): void {
    // Without a detail the event still goes out, with the course and teacher fields undefined.
    const { course, teacher } = detail ?? {};
    onQZEvent("click_order_now", {
      extMap: {
        enter_from: enterFrom,
        course_id: course?.id,
        course_name: course?.name,
        teacher_id: teacher?.id,
        teacher_name: teacher?.name,
      },
    });
  },
};
