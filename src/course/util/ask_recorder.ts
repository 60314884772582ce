import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { Alog } from "@/packages/zr_alog/alog";
import { textOf } from "@/toolkit/text_of";

/** Sends a command to the phone's recorder. An error is logged and counts as an answer. */
export const askRecorder: typeof DuetRecordPlugin.instance.callMethodWithParams = async (
  method,
  ...args
) => {
  try {
    return await DuetRecordPlugin.instance.callMethodWithParams(method, ...args);
  } catch (error) {
    void Alog.error("duet_challenge", `${method}: ${textOf(error)}`);
    return null;
  }
};
