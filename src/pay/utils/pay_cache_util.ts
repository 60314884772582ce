import { PayPlatform } from "@/pay/model/pay_platform";
import { Preferences } from "@/toolkit/preferences";

const wayKey = "payWay";
const markKey = "hasUnverified";
const orderKey = "orderID";
const courseKey = "courseID";

export async function getDefaultPayWay(): Promise<PayPlatform> {
  const way = (await Preferences.instance()).getInt(wayKey);
  return way === PayPlatform.wx ? PayPlatform.wx : PayPlatform.aliPay;
}

export async function saveDefaultPayWay(way: PayPlatform): Promise<void> {
  await (await Preferences.instance()).setInt(wayKey, way);
}

/** A top-up that was paid, but not yet confirmed. */
export interface UnverifiedOrder {
  orderId: string;
  /** The course that the money was for. */
  courseId: string;
}

export async function getUnverifiedOrder(): Promise<UnverifiedOrder | undefined> {
  const preferences = await Preferences.instance();
  if (!preferences.getBool(markKey)) return undefined;
  const textOf = (key: string) => preferences.getString(key) ?? "";
  return { orderId: textOf(orderKey), courseId: textOf(courseKey) };
}

/** Without an order none is open any more. */
export async function saveUnverifiedOrder(
  order?: Partial<Record<keyof UnverifiedOrder, string | undefined>>,
): Promise<void> {
  const preferences = await Preferences.instance();
  // All at once: another call must find either order whole.
  const written = [preferences.setBool(markKey, order !== undefined)];
  for (const [key, text] of [
    [orderKey, order?.orderId],
    [courseKey, order?.courseId],
  ] as const) {
    if (text === undefined) preferences.remove(key);
    else written.push(preferences.setString(key, text));
  }
  await Promise.all(written);
}
