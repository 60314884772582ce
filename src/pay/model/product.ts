import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

/** One top-up on offer. Amounts are in fen. */
export class Product {
  id: string | undefined;
  /** The product's name in the phone's own store. */
  iapId: string | undefined;
  name: string | undefined;
  price: number | undefined;
  /** What is credited to the balance. */
  amount: number | undefined;

  static fromJson(this: void, json: unknown): Product | undefined {
    if (!isMap(json)) return undefined;
    const product = new Product();
    product.id = asText(json.id);
    product.iapId = asText(json.iap_id);
    product.name = asText(json.name);
    product.price = asInt(json.price);
    product.amount = asInt(json.amount);
    return product;
  }

  toJson(): JsonMap {
    const { id, iapId, name, price, amount } = this;
    return { id, iap_id: iapId, name, price, amount };
  }
}
