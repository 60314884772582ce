import { QZToast } from "@/common/component/toast";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { Alog } from "@/packages/zr_alog/alog";
import { textOf } from "@/toolkit/text_of";

const log = (error: unknown) => void Alog.error("duet_challenge", textOf(error));

/** Sends a command to the phone's recorder. An error is logged and counts as an answer. */
export const askRecorder: typeof DuetRecordPlugin.instance.callMethodWithParams = async (
  method,
  ...args
) => {
  try {
    return await DuetRecordPlugin.instance.callMethodWithParams(method, ...args);
  } catch (error) {
    log(`${method}: ${textOf(error)}`);
    return null;
  }
};

/** For a command that writes a film. Answers whether there was room for it; if not, it says so. */
export async function hasRoom(command: Promise<unknown>): Promise<boolean> {
  try {
    await command;
    return true;
  } catch (error) {
    log(error);
    QZToast.showErrorToast("手机存储空间不足");
    return false;
  }
}
