import { deviceIdEvents } from "@/channels/device_id";
import type { Phone } from "./host";

/** Only iOS tells that the phone's id is known. It repeats that for whoever listens late. */
export function serveDeviceId(phone: Phone): void {
  setInterval(() => {
    if (phone.platform === "ios") phone.emit(deviceIdEvents, null);
  }, 300);
}
