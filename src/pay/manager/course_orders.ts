import { QZToast } from "@/common/component/toast";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { monitorBuyCourseResult } from "@/common/manager/gauntry_monitor_manager";
import { badData } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { OrderStatus } from "@/pay/model/order";
import { saveUnverifiedOrder } from "@/pay/utils/pay_cache_util";
import * as service from "@/pay/utils/pay_http_util";

const tag = "QZPay";

/** By the course's id. */
const exchanges = new Map<string, Promise<boolean>>();

/**
 * `unknown` also without a readable reply, which leaves a top-up open. Undefined when the service
 * does not show the order, as after a change of account. Without an order nothing is open.
 */
export async function queryOrder(orderId: string): Promise<OrderStatus | undefined> {
  if (!orderId) return OrderStatus.success;
  const reply = await service.queryOrder(orderId);
  if (typeof reply === "string") {
    void Alog.error(tag, `query order error:${reply}`);
    return OrderStatus.unknown;
  }
  QZToast.dismissHud();
  void saveUnverifiedOrder();
  if ("refusal" in reply) {
    void Alog.error(tag, `query order error:${reply.refusal}`);
    return undefined;
  }
  void Alog.info(tag, `query order result:${reply.status}`);
  return reply.status;
}

/** Buys a course from the balance, once at a time. Says so when the service refuses. */
export function exchangeCourse(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<boolean> {
  const running = exchanges.get(courseId);
  if (running) return running;
  const exchange = requestExchange(amount, courseId, enterFrom).finally(() =>
    exchanges.delete(courseId),
  );
  exchanges.set(courseId, exchange);
  return exchange;
}

/** Answers whether an exchange of the course was under way, and has succeeded. */
export async function exchangeEnded(courseId: string): Promise<boolean> {
  return (await exchanges.get(courseId)) ?? false;
}

async function requestExchange(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<boolean> {
  void Alog.info(tag, `exchange courseID:${courseId} amount:${amount}`);
  const bill = await service.exchangeCourse(amount, courseId, enterFrom);
  // Without a bill the money may be gone all the same.
  const isBought =
    typeof bill !== "string" &&
    (bill.billNo !== undefined || (await checkCourseIsPurchased(courseId)));
  if (!isBought) QZToast.showToast(typeof bill === "string" ? bill : badData);
  monitorBuyCourseResult(isBought, amount);
  return isBought;
}

export async function checkCourseIsPurchased(courseId: string): Promise<boolean> {
  void Alog.info(tag, `check course purchased, courseID:${courseId}`);
  return (await loadCourse(courseId))?.hasBought ?? false;
}
