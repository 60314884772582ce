import { QZToast } from "@/common/component/toast";
import { monitorBalanceRechargeResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { type PayResult, payResultStringFrom } from "@/common/model/pay_result";
import { learnerStore, type Store, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { queryOrder } from "@/pay/manager/course_orders";
import { OrderStatus } from "@/pay/model/order";
import { PayPlatform } from "@/pay/model/pay_platform";
import type { Payment } from "@/pay/model/payment";
import { PayPlugin } from "@/pay/plugin/pay_plugin";
import { outcomeText } from "@/pay/util/outcome_text";
import { saveDefaultPayWay, saveUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { PayEventUtil } from "@/pay/util/pay_event_util";
import { createOrder, type OrderRequest } from "@/pay/util/pay_http_util";
import { textOf } from "@/toolkit/text_of";
import { elapsedSince, wait } from "@/toolkit/timer";

const tag = "QZPay";
const queryWait = 300;
const queries = 3;

interface RechargeParams extends OrderRequest {
  payPlatform: PayPlatform;
}

/** Tops the balance up through a payment platform. Whoever pays is told of what went wrong. */
export async function recharge(params: RechargeParams, payment: Payment): Promise<PayResult> {
  const { amount, payPlatform, enterFrom, courseId } = params;
  const start = performance.now();
  const report = (result: string) => {
    const stayTime = elapsedSince(start);
    PayEventUtil.confirmCharge({ amount, payPlatform, enterFrom, result, stayTime });
    monitorBalanceRechargeResult(result, amount);
  };
  const isHere = watchLearner();
  const store = await learnerStore();
  const order = await createOrder(params);
  if (!isHere()) return "fail";
  if (typeof order === "string") {
    QZToast.showToast(order);
    report(`create_order_fail_${order}`);
    return "fail";
  }
  const payParams = {
    orderID: order.marvollOrderId,
    amount: String(amount),
    timeStamp: String(order.timestamp),
  };
  payment.isWithHost.value = true;
  const paid = await PayPlugin.instance.pay(payParams, payPlatform).catch((error): PayResult => {
    void Alog.error(tag, `pay error:${textOf(error)}`);
    return "fail";
  });
  payment.isWithHost.value = false;
  const result = await settle(paid, payPlatform, () => confirm(order.orderId, store));
  report(payResultStringFrom(result));
  if (result === "in_verify" || result === "send_receipt_error") {
    saveUnverifiedOrder(store, { orderId: order.orderId, courseId: courseId ?? "" });
  }
  return result;
}

async function settle(
  answer: PayResult,
  payPlatform: PayPlatform,
  ask: () => Promise<PayResult>,
): Promise<PayResult> {
  const isAliPay = payPlatform === PayPlatform.aliPay;
  switch (answer) {
    case "success":
      return answer;
    case "cancel":
      QZToast.showToast("取消支付");
      void saveDefaultPayWay(payPlatform);
      void Alog.info(tag, "取消支付");
      break;
    case "not_install":
      QZToast.showToast(isAliPay ? "您尚未安装支付宝" : "您尚未安装微信");
      void saveDefaultPayWay(isAliPay ? PayPlatform.wx : PayPlatform.aliPay);
      void Alog.info(tag, "未安装App");
      break;
    case "network_error":
      QZToast.showNetworkErrorToast();
      void Alog.error(tag, "网络错误");
      break;
    default: {
      const isOpen = answer === "in_verify" || answer === "send_receipt_error";
      const result = isOpen ? answer : await ask();
      if (result === "success") UserAccountManager.instance.updateUserBalance();
      else QZToast.showToast(outcomeText(result));
      return result;
    }
  }
  NotificationCenter.instance.postNotificationWithName("payResult", { data: answer });
  return answer;
}

/** A payment that has failed or is still under way may have gone through: the service knows. */
async function confirm(orderId: string, store: Store): Promise<PayResult> {
  for (let query = 0; query < queries; query++) {
    await wait(queryWait);
    const status = await queryOrder(orderId, store);
    if (status === OrderStatus.success) return "success";
    if (status === OrderStatus.fail) return "fail";
  }
  return "in_verify";
}
