/*
 * Passes commands to the host's recorder and its events to listeners, and keeps a flag for whether
 * filming was asked for. Commands that touch the flag must go through `callMethodWithParams`, or
 * it goes stale.
 */
import { duetRecordChannel, duetRecordEvents } from "@/channels/duet_record";

/** Films the learner for a dubbing challenge. */
export class DuetRecordPlugin {
  static readonly instance = new DuetRecordPlugin();

  isRecording = false;

  readonly onEventStream = duetRecordEvents.stream;

  readonly callMethodWithParams: typeof duetRecordChannel.invoke = (method, ...args) => {
    // Set before the host is called, so the flag is right at once and does not depend on the
    // reply.
    if (method === "startRecord") this.isRecording = true;
    if (method === "stopRecord") this.isRecording = false;
    return duetRecordChannel.invoke(method, ...args);
  };

  private constructor() {}

  dispose(): void {
    void duetRecordChannel.invoke("dispose", { releaseTexture: true });
  }
}
