import { EventChannel, MethodChannel } from "@/toolkit/channel";

/** Only iOS tells whether somebody films the screen. */
export const screenRecordChannel = new MethodChannel<{ isScreenRecording(): boolean }>(
  "com.qz.mirelo/screen_record_method",
);

export const screenRecordEvents = new EventChannel<boolean>("com.qz.mirelo/screen_record_event");
