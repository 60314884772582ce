import type { EffectCommands } from "@/channels/effect_commands";
import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

/** The picture and the sound that the learner speaks to. */
interface Resource {
  videoPath: string;
  audioPath: string;
}

interface DuetRecordMethods extends EffectCommands {
  initDuetView(args: Resource): void;
  /** Drops the take and loads another clip. */
  changeResource(args: Resource & { restartCamera?: true }): void;
  /** Films, from where it was paused, until the clip ends. */
  startRecord(args: NoArguments): void;
  /** Pauses the film; it never ends it. */
  stopRecord(args: NoArguments): void;
  /** Shows the clip from its start without filming. */
  previewVideo(args: NoArguments): void;
  stopPreview(args: NoArguments): void;
  switchCamera(args: NoArguments): void;
  /**
   * Ends the take, and fails where the phone has no room for it. On iOS the learner's speech comes
   * from a file of its own.
   */
  copyVideoAndAudio(args: { audioPath?: string }): void;
  /** With the paths of "copyDone". Fails where the phone has no room for the film. */
  mergeResource(args: Resource): void;
  /** Drops all films of the attempt; afterwards no event of theirs comes. */
  clearCache(args: NoArguments): void;
  /** Drops the take. */
  clearVideoFragment(args: NoArguments): void;
  /** Puts the camera away and keeps the films. */
  dispose(args: { releaseTexture?: true }): void;
}

/** Films the learner for a dubbing challenge. */
export const duetRecordChannel = new MethodChannel<DuetRecordMethods>(
  "com.edu.qz.mirelo/duet_record_method",
);

export type DuetRecordEvent =
  /** A clip has been loaded; the camera's picture is there; a clip has ended, filmed or shown. */
  | { event: "recorderInited" | "localViewInited" | "recordDone" | "previewDone" }
  /** The take, which `mergeResource` makes a film of. */
  | { event: "copyDone"; videoPath: string; audioPath: string }
  | { event: "compileDone"; path: string };

export const duetRecordEvents = new EventChannel<DuetRecordEvent>(
  "com.edu.qz.mirelo/duet_event_method",
);
