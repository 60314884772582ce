import { MethodChannel } from "@/toolkit/channel";

interface Line {
  tag: string | null;
  message: string | null;
}

export interface AlogMethods {
  alog_debug(line: Line): void;
  alog_info(line: Line): void;
  alog_warn(line: Line): void;
  alog_error(line: Line): void;
}

/** The host's log, which it stores and can upload. */
export const alogChannel = new MethodChannel<AlogMethods>("alog");
