/*
 * Keeps the preferred way to pay and a single unverified top-up in the phone's store. The way to
 * pay is reached through `phoneStore()` and so needs a promise, while the order functions work at
 * once on a store that the caller hands in. A boolean mark decides whether there is an order at
 * all.
 */
import { phoneStore, type Store } from "@/common/util/learner";
import { PayPlatform } from "@/pay/model/pay_platform";

const wayKey = "payWay";
const markKey = "hasUnverified";
const orderKey = "orderID";
const courseKey = "courseID";

export async function getDefaultPayWay(): Promise<PayPlatform> {
  const way = (await phoneStore()).getInt(wayKey);
  // Any stored value other than `wx` counts as `aliPay`.
  return way === PayPlatform.wx ? PayPlatform.wx : PayPlatform.aliPay;
}

export async function saveDefaultPayWay(way: PayPlatform): Promise<void> {
  await (await phoneStore()).setInt(wayKey, way);
}

/** A top-up that was paid, but not yet confirmed. */
export interface UnverifiedOrder {
  orderId: string;
  /** The course that the money was for. */
  courseId: string;
}

export function getUnverifiedOrder(store: Store): UnverifiedOrder | undefined {
  if (!store.getBool(markKey)) return undefined;
  // A mark whose texts are missing still yields an order, with empty ids.
  const textOf = (key: string) => store.getString(key) ?? "";
  return { orderId: textOf(orderKey), courseId: textOf(courseKey) };
}

export function saveUnverifiedOrder(store: Store, { orderId, courseId }: UnverifiedOrder): void {
  void store.setBool(markKey, true);
  void store.setString(orderKey, orderId);
  void store.setString(courseKey, courseId);
}

export function forgetUnverifiedOrder(store: Store): void {
  for (const key of [markKey, orderKey, courseKey]) store.remove(key);
}
