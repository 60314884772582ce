import { EventChannel, MethodChannel } from "@/toolkit/channel";

/** Connections are numbers: 0 none, 1 Wi-Fi, 2 mobile data. */
export const reachabilityChannel = new MethodChannel<{ currentReachabilityStatus(): number }>(
  "com.qz.mirelo/reachability_method",
);

export const reachabilityEvents = new EventChannel<number>("com.qz.mirelo/reachability_event");
