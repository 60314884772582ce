import { screenRecordChannel } from "@/channels/screen_record";
import type { Phone } from "./host";

/** A page cannot know who films it. */
export function serveScreenRecord(phone: Phone): void {
  phone.serve(screenRecordChannel, { isScreenRecording: () => false });
}
