/*
 * Answers whether the screen is being recorded, once as a question and continuously as a stream.
 * Off iOS the channel is not asked: the stream is undefined, which callers must handle, and the
 * answer is false.
 */
import { screenRecordChannel, screenRecordEvents } from "@/channels/screen_record";
import { booleanReply } from "@/common/plugin/host_reply";
import { platform } from "@/toolkit/platform";
import type { Stream } from "@/toolkit/stream";

/** Whether somebody films the screen; only iOS tells. */
export class ScreenRecordPlugin {
  static readonly instance = new ScreenRecordPlugin();

  private constructor() {}

  get onScreenRecordChanged(): Stream<boolean> | undefined {
    return platform.isIOS ? screenRecordEvents.stream : undefined;
  }

  async isScreenRecording(): Promise<boolean> {
    if (!platform.isIOS) return false;
    const reply = screenRecordChannel.invoke("isScreenRecording");
    return booleanReply(reply);
  }
}
