import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { get, type Params, post } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { type OrderInfo, OrderStatus, readOrder } from "@/pay/model/order";
import { Product } from "@/pay/model/product";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

// These functions answer a text to show where they fail.

const badData = "返回数据异常";
const riskCodes = new Set([11104, 11105]);

let iapProducts: Product[] = [];

export interface OrderRequest {
  /** In fen. */
  amount: number;
  orderTitle?: string | undefined;
  enterFrom: string;
  courseId?: string | undefined;
}

export async function createOrder(request: OrderRequest): Promise<OrderInfo | string> {
  const { amount, orderTitle = "Mirelo英语", enterFrom, courseId } = request;
  const params = {
    platform: platform.isIOS ? 2 : 3,
    pay_channel: platform.isIOS ? 1 : 2,
    amount,
    order_title: orderTitle,
    course_id: enterFrom === "mine_banlance" ? undefined : courseId,
  };
  const data = await postGuarded("/qz_pay/v1/create_order", params, enterFrom);
  return typeof data === "string" ? data : (readOrder(data) ?? badData);
}

/** Takes the course's price from the balance; answers the number of the bill. */
export async function exchangeCourse(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<{ billNo: number | undefined } | string> {
  const params = { course_id: courseId, amount };
  const data = await postGuarded("/qz_pay/v1/exchange", params, enterFrom);
  if (typeof data === "string") return data;
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  return { billNo: asInt(data.bill_no) };
}

/** The top-ups on offer, which stay the same while the app runs. */
export async function getProductsList(): Promise<Product[] | string> {
  if (iapProducts.length > 0) return iapProducts;
  const reply = await ask("/qz_pay/v1/product");
  if (typeof reply === "string") return reply;
  const products = Array.isArray(reply.data) ? reply.data : [];
  iapProducts = products.flatMap((product) => Product.fromJson(product) ?? []);
  return iapProducts;
}

export async function queryOrder(orderId: string): Promise<OrderStatus | string> {
  const reply = await ask("/qz_pay/v1/order", { order_id: orderId });
  if (typeof reply === "string") return reply;
  const order = isMap(reply.data) && isMap(reply.data.order) ? reply.data.order : {};
  const status = asInt(order.status);
  return status !== undefined && OrderStatus[status] !== undefined ? status : badData;
}

function ask(path: string, params?: Params): Promise<JsonMap | string> {
  return new Promise((resolve) => {
    const check = (reply: JsonMap) =>
      resolve(reply.code === 0 ? reply : (asText(reply.msg) ?? badData));
    void get(path, check, { params, errorCallback: resolve });
  });
}

/** The service may want to see that a person asks: then the request is sent once more. */
async function postGuarded(
  path: string,
  params: Params,
  enterFrom: string,
): Promise<JsonMap | string> {
  const reply = await new Promise<JsonMap | string>((resolve) => {
    const headers = { "Content-Type": "application/json" };
    void post(path, resolve, { headers, params, errorCallback: resolve });
  });
  if (typeof reply === "string") return reply;
  const code = asInt(reply.code) ?? -1;
  const message = asText(reply.msg);
  if (code === 0) return isMap(reply.data) ? reply.data : {};
  if (!riskCodes.has(code)) return message ?? badData;
  const isPassed = await SecGuardPlugin.instance
    .showVerificationViewWith({ errorCode: code, enterFrom })
    .catch(() => false);
  return isPassed ? postGuarded(path, params, enterFrom) : (message ?? "验证失败");
}
