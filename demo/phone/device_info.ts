/*
 * Tells a fixed brand and system version, chosen by the platform at the time of each question.
 */
import { deviceInfoChannel } from "@/channels/device_info";
import type { Phone } from "./host";

export function serveDeviceInfo(phone: Phone): void {
  phone.serve(deviceInfoChannel, {
    read: () =>
      phone.platform === "ios"
        ? { brand: "Apple", systemVersion: "17.4.1" }
        : { brand: "google", systemVersion: "14" },
  });
}
