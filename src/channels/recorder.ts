import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface RecorderMethods {
  setSilenceDetectionEnable(args: { enable: boolean }): void;
  startRecording(args: { save2File: boolean; savePath: string | null }): void;
  /** Answered after the last audio has been sent. */
  endRecording(): void;
  /** Answers the path. */
  saveCurrentAudio2File(): string | null;
  deleteCurrentAudio(): void;
}

/** The host's recorder for what the learner reads aloud. */
export const recorderChannel = new MethodChannel<RecorderMethods>("com.qz.mirelo/recorder_method");

export type RecorderEvent =
  /**
   * `data` holds some 400 ms of compressed audio, since each goes out as a request; without `useOpus`
   * it is Opus.
   */
  | { method: "audioDataGenerated"; data: Uint8Array | number[]; useOpus?: boolean }
  | { method: "endRecordingAfterSilence" | "recordingInterruptionOccurs" };

export const recorderEvents = new EventChannel<RecorderEvent>("com.qz.mirelo/recorder_event");
