import { monitorBuyCourseResult } from "@/common/manager/gauntry_monitor_manager";
import { QZToast } from "@/common/component/toast";
import { loadCourse } from "@/course/util/find_lesson";
import { Alog } from "@/packages/zr_alog/alog";
import { OrderStatus } from "@/pay/model/order";
import { saveUnverifiedOrder } from "@/pay/utils/pay_cache_util";
import * as service from "@/pay/utils/pay_http_util";

const tag = "QZPay";

/** `unknown` also when the service cannot be asked. Without an order nothing is open. */
export async function queryOrder(orderId: string): Promise<OrderStatus> {
  if (!orderId) return OrderStatus.success;
  const status = await service.queryOrder(orderId);
  if (typeof status === "string") {
    void Alog.error(tag, `query order error:${status}`);
    return OrderStatus.unknown;
  }
  void Alog.info(tag, `query order result:${status}`);
  QZToast.dismissHud();
  void saveUnverifiedOrder();
  return status;
}

/** Buys a course from the balance. */
export async function exchangeCourse(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<boolean> {
  void Alog.info(tag, `exchange courseID:${courseId} amount:${amount}`);
  const bill = await service.exchangeCourse(amount, courseId, enterFrom);
  const isBought = typeof bill !== "string" && bill.billNo !== undefined;
  monitorBuyCourseResult(isBought, amount);
  return isBought;
}

export async function checkCourseIsPurchased(courseId: string): Promise<boolean> {
  void Alog.info(tag, `check course purchased, courseID:${courseId}`);
  return (await loadCourse(courseId))?.hasBought ?? false;
}
