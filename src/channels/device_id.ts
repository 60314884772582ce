import { EventChannel } from "@/toolkit/channel";

/**
 * iOS tells here that the phone's id is known, once after every `listen`; what it sends does not
 * matter. The first requests wait for it.
 */
export const deviceIdEvents = new EventChannel<unknown>(
  "com.edu.qz.mirelo/did_listener_event_channel",
);
