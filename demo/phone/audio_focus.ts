import { audioFocusChannel } from "@/channels/audio_focus";
import type { Phone } from "./host";

/** No other app makes a sound here. */
export function serveAudioFocus(phone: Phone): void {
  phone.serve(audioFocusChannel, { requestAudioFocus: () => true });
}
