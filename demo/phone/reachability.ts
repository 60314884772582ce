import { reachabilityChannel } from "@/channels/reachability";
import { connections, type Phone } from "./host";

export function serveReachability(phone: Phone): void {
  phone.serve(reachabilityChannel, {
    currentReachabilityStatus: () => connections.indexOf(phone.connection),
  });
  if (!phone.frame) return;
  addEventListener("offline", () => phone.network("none"));
  addEventListener("online", () => phone.network("wifi"));
}
