import { reachabilityChannel, reachabilityEvents } from "@/channels/reachability";
import type { Phone } from "./phone";

const numbers = { none: 0, wifi: 1, mobile: 2 };

export function serveReachability(phone: Phone): void {
  phone.serve(reachabilityChannel, {
    currentReachabilityStatus: () => numbers[phone.connection],
  });
  if (!phone.frame) return;
  addEventListener("offline", () => phone.network("none"));
  addEventListener("online", () => phone.network("wifi"));
}

export function tellReachability(phone: Phone): void {
  phone.emit(reachabilityEvents, numbers[phone.connection]);
}
