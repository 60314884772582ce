import { applogChannel } from "@/channels/applog";
import type { Phone } from "./host";

/** A tester finds the events among the phone's calls. */
export function serveApplog(phone: Phone): void {
  phone.serve(applogChannel, { onEventV3: () => {} });
}
