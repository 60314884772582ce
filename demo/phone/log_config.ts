import { logConfigChannel } from "@/channels/log_config";
import type { Phone } from "./host";

/** Analytics events stay in `phone.calls`, whatever their address. */
export function serveLogConfig(phone: Phone): void {
  phone.serve(logConfigChannel, {
    setLogServerAddress: () => true,
    resetServerAddress: () => true,
  });
}
