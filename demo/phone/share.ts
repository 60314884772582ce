import { shareChannel } from "@/channels/share";
import type { Phone } from "./host";

const shared = 1;

/** Every share succeeds; a tester finds it among the phone's calls. */
export function serveShare(phone: Phone): void {
  phone.serve(shareChannel, { share: () => shared, checkIfAppInstalled: () => true });
}
