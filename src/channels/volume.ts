import { MethodChannel, TextChannel } from "@/toolkit/channel";

export interface VolumeMethods {
  startListeningDeviceVolume(): void;
  stopListeningDeviceVolume(): void;
  /** From 0, silent, to 1. */
  getCurrentVolume(): number;
}

export const volumeChannel = new MethodChannel<VolumeMethods>("vendel_volume");
/** The host tells each new volume as a decimal number. */
export const volumeChanges = new TextChannel("vendel_volumeChanged");
