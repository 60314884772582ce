import { EventChannel } from "@/toolkit/channel";

/** iOS tells here once that the phone's id is known; what it sends does not matter. */
export const deviceIdEvents = new EventChannel<unknown>(
  "com.edu.qz.mirelo/did_listener_event_channel",
);
