import { alogChannel } from "@/channels/alog";
import type { Phone } from "./host";

/** A tester finds the lines among `phone.calls`. */
export function serveAlog(phone: Phone): void {
  phone.serve(alogChannel, {
    alog_debug: () => {},
    alog_info: () => {},
    alog_warn: () => {},
    alog_error: () => {},
  });
}
