import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { badData } from "@/common/util/http_util";
import { learnerStore, type Store, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { watchPlace } from "@/common/util/route_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { CoursePayDialog } from "@/pay/component/course_pay_dialog";
import { checkCourseIsPurchased, isBeingBought, queryOrder } from "@/pay/manager/course_orders";
import { OrderStatus } from "@/pay/model/order";
import { paymentPending } from "@/pay/util/outcome_text";
import {
  forgetUnverifiedOrder,
  getUnverifiedOrder,
  type UnverifiedOrder,
} from "@/pay/util/pay_cache_util";
import { wait } from "@/toolkit/timer";

const tag = "QZPay";

/** Whether somebody waits for the purchase that was begun last. */
let isAwaited = () => false;

/**
 * Has the learner buy a course from the balance; first settles a top-up that was left open. Until
 * she has paid, closed the panel or gone elsewhere, another purchase does not begin.
 */
export async function buyCourse(course: CourseDetail, enterFrom: string): Promise<void> {
  if (isAwaited()) return;
  const isStillThere = watchPlace();
  isAwaited = isStillThere;
  try {
    const store = await learnerStore();
    const open = getUnverifiedOrder(store);
    if (open && !(await isSettled(open, store, course))) return;
    if (isStillThere()) await showCoursePayDialog(course, enterFrom, isStillThere);
  } finally {
    if (isAwaited === isStillThere) isAwaited = () => false;
  }
}

async function showCoursePayDialog(
  courseDetail: CourseDetail,
  enterFrom: string,
  isStillThere: () => boolean,
): Promise<void> {
  const { id = "", price } = courseDetail.course ?? {};
  if (price === undefined) return QZToast.showToast(badData);
  // An earlier panel may have been closed while it was buying this very course.
  if (isBeingBought(id)) return QZToast.showToast(paymentPending);
  const hideHud = QZToast.showProgressHud("正在获取余额\n请稍候");
  const money = await UserAccountManager.instance.getUserBalance();
  if (!isStillThere()) return hideHud();
  if (typeof money === "string") return QZToast.showToast(money);
  if (money.balance <= 0) return QZToast.showToast("余额不足");
  const builder = () => <CoursePayDialog {...{ courseDetail, price, enterFrom }} />;
  const closed = showPopup({ context: homeKey.context, builder });
  hideHud();
  await closed;
}

/** Answers whether the purchase goes on. */
async function isSettled(
  open: UnverifiedOrder,
  store: Store,
  course: CourseDetail,
): Promise<boolean> {
  void Alog.info(tag, "has unverified order");
  const isHere = watchLearner();
  const hideHud = QZToast.showProgressHud("正在获取上次支付结果");
  await wait(1000);
  // Asked as somebody else, the service would not know the order.
  const status = isHere() ? await queryOrder(open.orderId, store) : OrderStatus.unknown;
  if (status === OrderStatus.unknown) {
    hideHud();
    if (isHere()) QZToast.showToast(paymentPending);
    return false;
  }
  void Alog.info(tag, "order has verified");
  forgetUnverifiedOrder(store);
  const { courseId } = open;
  // Money that came without a course is in the balance, and buys this one.
  const isBought = courseId !== "" && (await checkCourseIsPurchased(courseId));
  hideHud();
  if (!isBought) return true;
  if (!isHere()) return false;
  void UserAccountManager.instance.getUserBoughtCourses();
  const isSame = courseId === course.course?.id;
  const center = NotificationCenter.instance;
  if (isSame) {
    QZToast.showToast("您已购买此课程");
    center.postNotificationWithName("payResult", { data: "exchange_success" });
  }
  center.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  return !isSame;
}
