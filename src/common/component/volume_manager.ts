import { deviceInfoChannel } from "@/channels/device_info";
import { volumeChanges, volumeChannel } from "@/channels/volume";
import { platform } from "@/toolkit/platform";

type VolumeListener = (volume: string) => void;

/** The first version of iOS whose own volume display does not cover the page. */
const calmVersion = 13;

/** Follows the phone's volume where the app shows it in place of the system. */
export class VolumeManager {
  private static existing: VolumeManager | undefined;

  static get instance(): VolumeManager {
    return (VolumeManager.existing ??= new VolumeManager());
  }

  private readonly listeners: VolumeListener[] = [];
  private replacesSystem: Promise<boolean> | undefined;

  private constructor() {
    volumeChanges.handle((volume) => {
      for (const listener of [...this.listeners]) listener(volume);
      return "";
    });
  }

  shouldReplaceSystemVolume(): Promise<boolean> {
    if (platform.isAndroid) return Promise.resolve(false);
    this.replacesSystem ??= isOldSystem().catch(() => {
      // The next call tries again.
      this.replacesSystem = undefined;
      return false;
    });
    return this.replacesSystem;
  }

  async startListeningDeviceVolume(): Promise<void> {
    if (await this.shouldReplaceSystemVolume()) {
      void volumeChannel.invoke("startListeningDeviceVolume");
    }
  }

  async stopListeningDeviceVolume(): Promise<void> {
    if (await this.shouldReplaceSystemVolume()) {
      void volumeChannel.invoke("stopListeningDeviceVolume");
    }
  }

  addListener(listener: VolumeListener): void {
    this.listeners.push(listener);
  }

  removeListener(listener: VolumeListener): void {
    const index = this.listeners.indexOf(listener);
    if (index >= 0) this.listeners.splice(index, 1);
  }
}

async function isOldSystem(): Promise<boolean> {
  const info = await deviceInfoChannel.invoke("read");
  const version = Number.parseInt(info?.systemVersion ?? "", 10);
  return Number.isNaN(version) || version < calmVersion;
}
