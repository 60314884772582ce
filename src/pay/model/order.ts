import type { TopUpState } from "@/channels/service/pay";
import type { DataFrom } from "@/channels/service/route";
import { asInt, asText, fieldsOf } from "@/toolkit/json";

/** What the service knows of an order. It sends the member's number. */
export enum OrderStatus {
  unknown,
  fail,
  success,
}

export function readOrderStatus({
  order,
}: DataFrom<"GET /qz_pay/v1/order">): OrderStatus | undefined {
  const status = asInt(fieldsOf<TopUpState>(order).status);
  return status !== undefined && OrderStatus[status] !== undefined ? status : undefined;
}

export interface OrderInfo {
  orderId: string;
  /** What the payment platform is told. */
  marvollOrderId: string;
  timestamp: number;
}

export function readOrder(json: DataFrom<"POST /qz_pay/v1/create_order">): OrderInfo | undefined {
  const orderId = asText(json.order_id);
  const marvollOrderId = asText(json.marvoll_order_id);
  const timestamp = asInt(json.timestamp);
  if (orderId === undefined || marvollOrderId === undefined || timestamp === undefined) return;
  return { orderId, marvollOrderId, timestamp };
}
