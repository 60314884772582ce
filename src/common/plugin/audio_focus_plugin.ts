/*
 * Asks the host for the audio focus; any reply other than true, such as null, gives false.
 */
import { audioFocusChannel } from "@/channels/audio_focus";

export class AudioFocusPlugin {
  static readonly instance = new AudioFocusPlugin();

  private constructor() {}

  /** Silences the other apps. */
  async requestAudioFocus(): Promise<boolean> {
    return (await audioFocusChannel.invoke("requestAudioFocus")) === true;
  }
}
