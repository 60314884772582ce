import { QZToast } from "@/common/component/toast";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { monitorBuyCourseResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { postGuarded } from "@/common/util/guarded_post";
import { ask, get, isRefusal, readReply } from "@/common/util/http_util";
import { OfLearner, type Store, watchLearner } from "@/common/util/learner";
import { moveMoney } from "@/common/util/move_money";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { OrderStatus, readOrderStatus } from "@/pay/model/order";
import { paymentPending } from "@/pay/util/outcome_text";
import { forgetUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { asInt } from "@/toolkit/json";
import { insist, within } from "@/toolkit/timer";

const tag = "QZPay";
/** Before a purchase is sent again, it is asked for so long whether the last one came through. */
const lookPatience = 10_000;
const lookPauses = [1500];

/** Purchases under way, by the course's id. */
const exchanges = new OfLearner(() => new Map<string, Promise<boolean>>());
/** Courses of which a purchase got no answer: they may be hers. */
const unanswered = new OfLearner(() => new Set<string>());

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
  const isHere = watchLearner();
  const { value: open } = unanswered;
  if (open.has(courseId)) {
    const look = insist(lookPauses, () => askWhetherPurchased(courseId));
    const isOwned = await within(lookPatience, look).catch(() => undefined);
    if (!isHere()) return false;
    if (isOwned === undefined) {
      if (isNetworkNotAvailable()) QZToast.showNetworkErrorToast();
      else QZToast.showToast(paymentPending);
      return false;
    }
    if (isOwned) {
      announce(courseId);
      return true;
    }
  }
  void Alog.info(tag, `exchange courseID:${courseId} amount:${amount}`);
  const params = { course_id: courseId, amount };
  const { reply, result: bill } = await moveMoney({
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
  if (!isBought && !isRefusal(reply)) {
    open.add(courseId);
    void findOut(courseId, isHere);
  }
  return isBought;
}

/** She may have paid all the same: the pages hear of it as soon as the service can be asked. */
async function findOut(courseId: string, isHere: () => boolean): Promise<void> {
  const courses = await UserAccountManager.instance.getUserBoughtCourses(isHere);
  if (typeof courses === "string" || !isHere()) return;
  if (courses.some(({ id }) => id === courseId)) announce(courseId);
}

function announce(courseId: string): void {
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  // Who has bought something keeps the courses' tab, also without a balance.
  void UserAccountManager.instance.getUserProfile();
}

/** Throws without an answer: that is no no. */
async function askWhetherPurchased(courseId: string): Promise<boolean> {
  void Alog.info(tag, `check course purchased, courseID:${courseId}`);
  const course = await loadCourse(courseId);
  if (!course) throw new Error("The course cannot be had");
  return course.hasBought ?? false;
}

export const checkCourseIsPurchased = (courseId: string): Promise<boolean> =>
  askWhetherPurchased(courseId).catch(() => false);
