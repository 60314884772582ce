import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { showPopup } from "@/common/util/ui_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { CoursePayDialog } from "@/pay/component/course_pay_dialog";
import { checkCourseIsPurchased, queryOrder } from "@/pay/manager/course_orders";
import { OrderStatus } from "@/pay/model/order";
import {
  getUnverifiedOrder,
  saveUnverifiedOrder,
  type UnverifiedOrder,
} from "@/pay/utils/pay_cache_util";

const tag = "QZPay";

/** Has the learner buy a course from the balance; first settles a top-up that was left open. */
export async function buyCourse(course: CourseDetail, enterFrom: string): Promise<void> {
  const open = await getUnverifiedOrder();
  if (!open || (await isSettled(open, course))) showCoursePayDialog(course, enterFrom);
}

function showCoursePayDialog(course: CourseDetail, enterFrom: string): void {
  QZToast.showProgressHud("正在获取余额\n请稍候");
  void UserAccountManager.instance.getUserBalance({
    successCallback: (balance) => {
      void Alog.info(tag, `get user balance success, balance:${balance}`);
      if (balance <= 0) return QZToast.showToast("余额不足");
      const builder = () => <CoursePayDialog courseDetail={course} enterFrom={enterFrom} />;
      void showPopup({ context: homeKey.context, builder });
      QZToast.dismissHud();
    },
    failureCallback: (message) => {
      void Alog.error(tag, `get user balance fail:${message}`);
      QZToast.showToast(message);
    },
  });
}

/** Answers whether the purchase goes on. */
async function isSettled(open: UnverifiedOrder, course: CourseDetail): Promise<boolean> {
  void Alog.info(tag, "has unverified order");
  QZToast.showProgressHud("正在获取上次支付结果");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  if ((await queryOrder(open.orderId)) === OrderStatus.unknown) {
    QZToast.showToast("支付中，请耐心等待");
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
    QZToast.showToast("您已购买此课程");
    center.postNotificationWithName("payResult", { data: "exchange_success" });
  }
  center.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  return !isSame;
}
