/*
 * Creates top-up orders and fetches the products on offer, answering either with data or with a
 * text. Orders are posted through `postGuarded` and then read by `readOrder`; products are fetched
 * through `askFor` and kept in a module variable that later calls share.
 */
import type { ArgsOf } from "@/channels/service/route";
import { postGuarded } from "@/common/util/guarded_post";
import { askFor, get, readReply } from "@/common/util/http_util";
import { type OrderInfo, readOrder } from "@/pay/model/order";
import { Product } from "@/pay/model/product";
import { asList } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

// These functions answer a text to show where they fail.

let iapProducts: Product[] = [];

export interface OrderRequest {
  amount: number;
  orderTitle?: string | undefined;
  enterFrom: string;
  courseId?: string | undefined;
}

export async function createOrder(request: OrderRequest): Promise<OrderInfo | string> {
  // `enterFrom` is no field of the order itself: it goes to `postGuarded` beside the params, and
  // "mine_banlance" drops the course id even when one is given.
  const { amount, orderTitle = "Mirelo英语", enterFrom, courseId } = request;
  const params: ArgsOf<"POST", "/qz_pay/v1/create_order"> = {
    platform: platform.isIOS ? 2 : 3,
    pay_channel: platform.isIOS ? 1 : 2,
    amount,
    order_title: orderTitle,
    course_id: enterFrom === "mine_banlance" ? undefined : courseId,
  };
  return readReply(await postGuarded("/qz_pay/v1/create_order", { params, enterFrom }), readOrder);
}

/** The top-ups on offer, which stay the same while the app runs. */
export async function getProductsList(mayGoOn?: () => boolean): Promise<Product[] | string> {
  // An empty list does not count as fetched, so the next call asks again.
  if (iapProducts.length > 0) return iapProducts;
  const products = await askFor(
    get,
    "/qz_pay/v1/product",
    (_, { data }) => asList(data, Product.fromJson),
    {},
    { mayGoOn },
  );
  // A failure text is not kept, so a later call can still succeed.
  if (typeof products !== "string") iapProducts = products;
  return products;
}
