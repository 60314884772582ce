import type { ProductOffer } from "@/channels/service/pay";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

/** One top-up on offer. Amounts are in fen; without them it cannot be sold. */
export class Product {
  id: string | undefined;
  /** The product's name in the phone's own store. */
  iapId: string | undefined;
  name: string | undefined;
  price: number | undefined;
  /** What is credited to the balance. */
  amount: number | undefined;

  static fromJson(this: void, json: unknown): Product | undefined {
    if (!isMap<ProductOffer>(json)) return undefined;
    const [price, amount] = [asInt(json.price), asInt(json.amount)];
    if (price === undefined || amount === undefined) return undefined;
    const product = new Product();
    product.id = asText(json.id);
    product.iapId = asText(json.iap_id);
    product.name = asText(json.name);
    product.price = price;
    product.amount = amount;
    return product;
  }

  toJson(): JsonMap {
    const { id, iapId, name, price, amount } = this;
    return { id, iap_id: iapId, name, price, amount };
  }
}
