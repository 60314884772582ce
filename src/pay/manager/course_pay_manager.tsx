import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { showPopup } from "@/common/util/ui_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { CoursePayDialog } from "@/pay/component/course_pay_dialog";
import { checkCourseIsPurchased, exchangeEnded, queryOrder } from "@/pay/manager/course_orders";
import { OrderStatus } from "@/pay/model/order";
import { paymentPending } from "@/pay/utils/outcome_text";
import {
  getUnverifiedOrder,
  saveUnverifiedOrder,
  type UnverifiedOrder,
} from "@/pay/utils/pay_cache_util";
import { wait } from "@/toolkit/timer";

const tag = "QZPay";
const alreadyBought = "您已购买此课程";

let isBuying = false;

/**
 * Has the learner buy a course from the balance; first settles a top-up that was left open. Until
 * she has paid or closed the panel, another purchase does not begin.
 */
export async function buyCourse(course: CourseDetail, enterFrom: string): Promise<void> {
  if (isBuying) return;
  isBuying = true;
  try {
    const open = await getUnverifiedOrder();
    if (!open || (await isSettled(open, course))) await showCoursePayDialog(course, enterFrom);
  } finally {
    isBuying = false;
  }
}

async function showCoursePayDialog(course: CourseDetail, enterFrom: string): Promise<void> {
  QZToast.showProgressHud("正在获取余额\n请稍候");
  // An earlier panel may have been closed while it was buying this very course.
  if (await exchangeEnded(course.course?.id ?? "")) return QZToast.showToast(alreadyBought);
  const money = await UserAccountManager.instance.getUserBalance();
  if (typeof money === "string") return QZToast.showToast(money);
  if (money.balance <= 0) return QZToast.showToast("余额不足");
  const builder = () => <CoursePayDialog courseDetail={course} enterFrom={enterFrom} />;
  const closed = showPopup({ context: homeKey.context, builder });
  QZToast.dismissHud();
  await closed;
}

/** Answers whether the purchase goes on. */
async function isSettled(open: UnverifiedOrder, course: CourseDetail): Promise<boolean> {
  void Alog.info(tag, "has unverified order");
  QZToast.showProgressHud("正在获取上次支付结果");
  await wait(1000);
  if ((await queryOrder(open.orderId)) === OrderStatus.unknown) {
    QZToast.showToast(paymentPending);
    return false;
  }
  void Alog.info(tag, "order has verified");
  await saveUnverifiedOrder();
  const { courseId } = open;
  const isSame = courseId === course.course?.id;
  // Money that came without a course is in the balance, and buys this one.
  if (!courseId || !(await checkCourseIsPurchased(courseId))) return true;
  void UserAccountManager.instance.getUserBoughtCourses();
  const center = NotificationCenter.instance;
  if (isSame) {
    QZToast.showToast(alreadyBought);
    center.postNotificationWithName("payResult", { data: "exchange_success" });
  }
  center.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  return !isSame;
}
