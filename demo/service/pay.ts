/*
 * Sells coins and courses. A top-up starts as an open order, is settled by closeOrder when the
 * payment platform reports, and is credited by topUp, while the app can ask for the order's
 * status. A course is paid from the same balance. Crediting and buying each write the new balance
 * and its bill in one put, so the two stay in step.
 */
import type { PayRoutes } from "@/channels/service/pay";
import { type Account, accountOf, accounts } from "./accounts";
import { courseCards } from "./courses";
import { failure, notSignedIn, success } from "./envelope";
import { now } from "./now";
import { serve } from "./serve";
import { Table } from "./store";

/** Credits a top-up that has been paid. */
export function topUp(account: Account, amount: number): void {
  const bill = { action: 1, time: now(), desc: "充值", amount };
  accounts.put({
    ...account,
    paying: true,
    balance: account.balance + amount,
    balanceBills: [...account.balanceBills, bill],
  });
}

/**
 * The numbers reach the app in the order's reply: open is 0, failed 1 and paid 2, so the members
 * must keep their order.
 */
enum OrderStatus {
  open,
  failed,
  paid,
}

/** A top-up through a payment platform. */
interface Order {
  readonly id: string;
  account: string;
  /** In fen. */
  amount: number;
  status: OrderStatus;
}

const orders = new Table<Order>("orders", () => []);

/** Payment platforms know an order by another name. */
const platformMark = "p";

/** The word of the payment platform on an order, which it gives once. */
export function closeOrder(platformId: string, isPaid: boolean): void {
  // Takes off the mark that create_order has put in front. The id itself is a UUID, whose digits
  // contain no p.
  const order = orders.get(platformId.replace(platformMark, ""));
  const account = accounts.get(order?.account ?? "");
  // A second report finds the order no longer open and ends here, so nothing is credited twice.
  if (!order || !account || order.status !== OrderStatus.open) return;
  orders.put({ ...order, status: isPaid ? OrderStatus.paid : OrderStatus.failed });
  if (isPaid) topUp(account, order.amount);
}

/** What can be topped up, in yuan. */
const products = [6, 12, 30, 68, 98, 198, 298, 518].map((yuan) => ({
  id: String(yuan),
  iap_id: `mirelo.coins.${yuan}`,
  name: `${yuan}学习币`,
  price: 100 * yuan,
  amount: 100 * yuan,
}));

export const pay = serve<PayRoutes>({
  "GET /qz_pay/v1/product": (context) => success(context, products),
  "POST /qz_pay/v1/create_order": async (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const { amount } = await context.req.parseBody<Record<string, string>>();
    const id = crypto.randomUUID();
    orders.put({ id, account: account.id, amount: Number(amount), status: OrderStatus.open });
    return success(context, {
      order_id: id,
      marvoll_order_id: platformMark + id,
      marvoll_url: "",
      timestamp: now(),
    });
  },
  "GET /qz_pay/v1/order": (context) => {
    const order = orders.get(context.req.query("order_id") ?? "");
    // An order of another account gets the same answer as one that does not exist.
    if (!order || order.account !== accountOf(context)?.id) {
      return failure(context, 1008, "订单不存在");
    }
    return success(context, { order: { status: order.status } });
  },
  "POST /qz_pay/v1/exchange": async (context) => {
    const { course_id: id = "" } = await context.req.parseBody<Record<string, string>>();
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    // Whoever asks again has not seen the answer.
    if (account.boughtCourses.includes(id)) return success(context, { bill_no: now() });
    const price = courseCards.find((card) => card.id === id)?.course.price;
    if (price === undefined) return failure(context, 1004, "课程不存在");
    // A balance equal to the price is enough and leaves 0.
    if (account.balance < price) return failure(context, 1005, "余额不足");
    // Spending is stored as a negative amount, where a top-up is positive; a price of 6800 gives a
    // bill of -6800.
    const bill = { action: 6, time: now(), desc: "购买课程", amount: -price, course_id: id };
    accounts.put({
      ...account,
      balance: account.balance - price,
      balanceBills: [...account.balanceBills, bill],
      boughtCourses: [id, ...account.boughtCourses],
    });
    return success(context, { bill_no: now() });
  },
});
