import { screenRecordChannel } from "@/channels/screen_record";
import type { Phone } from "./phone";

/** A page cannot know who films it. */
export function serveScreenRecord(phone: Phone): void {
  phone.serve(screenRecordChannel, { isScreenRecording: () => false });
}
