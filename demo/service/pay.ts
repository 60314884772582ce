import { Hono } from "hono";
import { type Account, accountOf, accounts } from "./accounts";
import { courseCards } from "./courses";
import { failure, notSignedIn, success } from "./envelope";
import { now } from "./now";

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

/** What can be topped up, in yuan. */
const products = [6, 12, 30, 68, 98, 198, 298, 518].map((yuan) => ({
  id: String(yuan),
  iap_id: `mirelo.coins.${yuan}`,
  name: `${yuan}学习币`,
  price: 100 * yuan,
  amount: 100 * yuan,
}));

export const pay = new Hono()
  .get("/qz_pay/v1/product", (context) => success(context, products))
  .post("/qz_pay/v1/create_order", (context) => {
    const id = crypto.randomUUID();
    const order = { order_id: id, marvoll_order_id: `p${id}`, marvoll_url: "", timestamp: now() };
    return success(context, order);
  })
  // Whatever the phone could not pay has not been paid.
  .get("/qz_pay/v1/order", (context) => success(context, { order: { status: 1 } }))
  .post("/qz_pay/v1/exchange", async (context) => {
    const { course_id: id } = await context.req.json<{ course_id: string }>();
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    // Whoever asks again has not seen the answer.
    if (account.boughtCourses.includes(id)) return success(context, { bill_no: now() });
    const price = courseCards.find((card) => card.id === id)?.course.price;
    if (price === undefined) return failure(context, 1004, "课程不存在");
    if (account.balance < price) return failure(context, 1005, "余额不足");
    const bill = { action: 6, time: now(), desc: "购买课程", amount: -price, course_id: id };
    accounts.put({
      ...account,
      balance: account.balance - price,
      balanceBills: [...account.balanceBills, bill],
      boughtCourses: [id, ...account.boughtCourses],
    });
    return success(context, { bill_no: now() });
  });
