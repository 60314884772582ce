import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

/** What the service knows of an order. It sends the member's number. */
export enum OrderStatus {
  unknown,
  fail,
  success,
}

export function readOrderStatus({ order }: JsonMap): OrderStatus | undefined {
  const status = isMap(order) ? asInt(order.status) : undefined;
  return status !== undefined && OrderStatus[status] !== undefined ? status : undefined;
}

export interface OrderInfo {
  orderId: string;
  /** What the payment platform is told. */
  marvollOrderId: string;
  timestamp: number;
}

export function readOrder(json: JsonMap): OrderInfo | undefined {
  const orderId = asText(json.order_id);
  const marvollOrderId = asText(json.marvoll_order_id);
  const timestamp = asInt(json.timestamp);
  if (orderId === undefined || marvollOrderId === undefined || timestamp === undefined) return;
  return { orderId, marvollOrderId, timestamp };
}
