import { MethodChannel } from "@/toolkit/channel";

export const audioFocusChannel = new MethodChannel<{
  /** Silences the other apps. */
  requestAudioFocus(): boolean;
}>("com.qz.mirelo/audio_focus_plugin");
