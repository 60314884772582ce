import type { EffectCommands } from "@/channels/effect_commands";
import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

/** The picture and the sound that the learner speaks to. */
interface Resource {
  videoPath: string;
  audioPath: string;
}

export interface DuetRecordMethods extends EffectCommands {
  initDuetView(args: Resource): void;
  changeResource(args: Resource & { restartCamera?: true }): void;
  mergeResource(args: Resource): void;
  startRecord(args: NoArguments): void;
  stopRecord(args: NoArguments): void;
  previewVideo(args: NoArguments): void;
  stopPreview(args: NoArguments): void;
  switchCamera(args: NoArguments): void;
  copyVideoAndAudio(args: { audioPath?: string }): void;
  clearCache(args: NoArguments): void;
  clearVideoFragment(args: NoArguments): void;
  dispose(args: { releaseTexture?: true }): void;
}

/** Films the learner for a dubbing challenge. */
export const duetRecordChannel = new MethodChannel<DuetRecordMethods>(
  "com.edu.qz.mirelo/duet_record_method",
);

export type DuetRecordEvent =
  | { event: "recorderInited" | "previewDone" }
  | { event: "localViewInited"; textureId: number }
  | { event: "recordDone" | "copyDone" | "compileDone"; path: string };

export const duetRecordEvents = new EventChannel<DuetRecordEvent>(
  "com.edu.qz.mirelo/duet_event_method",
);
