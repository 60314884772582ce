import { EventChannel } from "@/toolkit/channel";

export interface DeepLinkEvent {
  method: "deepLink";
  args?: { page?: string; params?: Record<string, string> };
}

/** The links that open the app. */
export const deepLinkEvents = new EventChannel<DeepLinkEvent>("com.qz.mirelo/deep_link");
