import { deviceIdEvents } from "@/channels/device_id";
import type { Phone } from "./phone";

/** Only iOS tells that the phone's id is known, before or after the app listens. */
export function serveDeviceId(phone: Phone): void {
  if (phone.platform !== "ios") return;
  for (const delay of [300, 1500, 5000]) {
    setTimeout(() => phone.emit(deviceIdEvents, null), delay);
  }
}
