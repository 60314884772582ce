import { volumeChannel } from "@/channels/volume";
import type { Phone } from "./host";

/** A page cannot read the volume; a tester changes it by calling the app. */
export function serveVolume(phone: Phone): void {
  phone.serve(volumeChannel, {
    startListeningDeviceVolume: () => {},
    stopListeningDeviceVolume: () => {},
    getCurrentVolume: () => 0.5,
  });
}
