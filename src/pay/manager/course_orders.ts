import { QZToast } from "@/common/component/toast";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { monitorBuyCourseResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { postGuarded } from "@/common/util/guarded_post";
import { ask, get, isRefusal, readReply } from "@/common/util/http_util";
import { OfLearner, type Store, watchLearner } from "@/common/util/learner";
import { moveMoney } from "@/common/util/move_money";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { OrderStatus, readOrderStatus } from "@/pay/model/order";
import { forgetUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { asInt } from "@/toolkit/json";

const tag = "QZPay";

/** Purchases under way, by the course's id. */
const exchanges = new OfLearner(() => new Map<string, Promise<boolean>>());

/**
 * `unknown` also without a readable reply, which leaves a top-up open in the learner's store.
 * Undefined when the service does not know the order. Without an order nothing is open.
 */
export async function queryOrder(orderId: string, store: Store): Promise<OrderStatus | undefined> {
  if (!orderId) return OrderStatus.success;
  const reply = await ask(get, "/qz_pay/v1/order", { order_id: orderId });
  const status = readReply(reply, readOrderStatus);
  void Alog.info(tag, `query order result:${status}`);
  if (typeof status === "string" && !isRefusal(reply)) return OrderStatus.unknown;
  forgetUnverifiedOrder(store);
  return typeof status === "string" ? undefined : status;
}

/** Buys a course from the balance, once at a time. Says so when the service refuses. */
export function exchangeCourse(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<boolean> {
  const { value: running } = exchanges;
  const known = running.get(courseId);
  if (known) return known;
  const exchange = requestExchange(amount, courseId, enterFrom).finally(() =>
    running.delete(courseId),
  );
  running.set(courseId, exchange);
  return exchange;
}

export const isBeingBought = (courseId: string): boolean => exchanges.value.has(courseId);

async function requestExchange(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<boolean> {
  void Alog.info(tag, `exchange courseID:${courseId} amount:${amount}`);
  const isHere = watchLearner();
  const params = { course_id: courseId, amount };
  const { result: bill } = await moveMoney({
    name: `course ${courseId}`,
    send: () => postGuarded("/qz_pay/v1/exchange", { params, enterFrom }),
    read: ({ bill_no: billNo }) => asInt(billNo),
    look: async () => ((await checkCourseIsPurchased(courseId)) ? 0 : undefined),
  });
  const isBought = typeof bill === "number";
  monitorBuyCourseResult(isBought, amount);
  if (!isHere()) return false;
  if (isBought) announce(courseId);
  else QZToast.showToast(bill);
  return isBought;
}

function announce(courseId: string): void {
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  // Who has bought something keeps the courses' tab, also without a balance.
  void UserAccountManager.instance.getUserProfile();
}

export async function checkCourseIsPurchased(courseId: string): Promise<boolean> {
  void Alog.info(tag, `check course purchased, courseID:${courseId}`);
  return (await loadCourse(courseId))?.hasBought ?? false;
}
