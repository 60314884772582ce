/*
 * Creates orders, pays for courses from the balance, lists the products and looks up orders. The
 * two posts share `postForData`, which brings a guarded reply down to its data or a text, while
 * the two gets use `ask` and check the code themselves. Callers tell a failure by its being a
 * string, except that a refused lookup comes back as an object.
 */
import { isStopped, postGuarded } from "@/common/util/guarded_post";
import { ask, badData, get, messageOf, type Params } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { type OrderInfo, OrderStatus, readOrder } from "@/pay/model/order";
import { Product } from "@/pay/model/product";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

// These functions answer a text to show where they fail.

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
  const data = await postForData("/qz_pay/v1/create_order", params, enterFrom);
  // A successful reply whose data `readOrder` makes nothing of ends as `badData`.
  return typeof data === "string" ? data : (readOrder(data) ?? badData);
}

/** Takes the course's price from the balance; answers the number of the bill. */
export async function exchangeCourse(
  amount: number,
  courseId: string,
  enterFrom: string,
): Promise<{ billNo: number | undefined } | string> {
  const params = { course_id: courseId, amount };
  const data = await postForData("/qz_pay/v1/exchange", params, enterFrom);
  if (typeof data === "string") return data;
  // Reached only once the exchange has succeeded, so observers never hear of a failed one.
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data: [courseId] });
  // An unreadable bill number leaves `billNo` undefined rather than turning the paid exchange into
  // a failure.
  return { billNo: asInt(data.bill_no) };
}

/** The top-ups on offer, which stay the same while the app runs. */
export async function getProductsList(): Promise<Product[] | string> {
  if (iapProducts.length > 0) return iapProducts;
  const reply = await ask(get, "/qz_pay/v1/product");
  if (typeof reply === "string") return reply;
  if (reply.code !== 0) return messageOf(reply);
  const products = Array.isArray(reply.data) ? reply.data : [];
  // Where `fromJson` gives nothing, the empty list makes `flatMap` skip that product and keep the
  // others. If none remain, the next call asks again.
  iapProducts = products.flatMap((product) => Product.fromJson(product) ?? []);
  return iapProducts;
}

/** What the service knows of an order, or why it does not show it. */
type OrderReply = { status: OrderStatus } | { refusal: string };

export async function queryOrder(orderId: string): Promise<OrderReply | string> {
  const reply = await ask(get, "/qz_pay/v1/order", { order_id: orderId });
  if (typeof reply === "string") return reply;
  // Kept apart from a plain text, so the caller can tell the service's refusal from a reply that
  // could not be had or read.
  if (reply.code !== 0) return { refusal: messageOf(reply) };
  const order = isMap(reply.data) && isMap(reply.data.order) ? reply.data.order : {};
  const status = asInt(order.status);
  // The lookup by number finds a name only for members of the enum, so an unknown status becomes
  // `badData` instead of passing as an `OrderStatus`.
  return status !== undefined && OrderStatus[status] !== undefined ? { status } : badData;
}

/** Answers the reply's data. */
async function postForData(
  path: string,
  params: Params,
  enterFrom: string,
): Promise<JsonMap | string> {
  const reply = await postGuarded(path, { params, enterFrom });
  if (typeof reply === "string") return reply;
  // Data that is no map becomes an empty one, so callers can read fields without checking first.
  if (asInt(reply.code) === 0) return isMap(reply.data) ? reply.data : {};
  return isStopped(reply) ? (asText(reply.msg) ?? "验证失败") : messageOf(reply);
}
