import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface DeviceMethods {
  getDeviceInfo(): { deviceID?: string; installID?: string; userID?: string };
  getVersionCode(): string;
  getUpdateVersionCode(): number;
  /** The market that the app came from; "local_test" for a developer's build. */
  getChannelName(): string;
  getClipboardText(): string;
  setClipboardText(args: { text: string }): void;
  /** In bytes. */
  getFreeDiskSpace(): number;
  setAppBadgeNumber(args: { number: number }): void;
  isNotificationEnabled(): boolean;
  gotoNotificationSetting(): void;
  /** True asks for white icons. */
  setStatusBarStyle(args: { mode: boolean }): void;
  isLaunchedByFeedbackNotification(): boolean;
  /** In milliseconds since the epoch. */
  getLaunchStartTime(): number;
  /** "yes" when the speaking tab opens on practice with the machine. */
  launchTabAtMachine(): string;
  vibrate(): void;
  isShittyNotch(args: NoArguments): { result: boolean };
}

export const deviceChannel = new MethodChannel<DeviceMethods>("com.qz.mirelo/device_plugin");

export interface DeviceEvent {
  method: string;
  args?: unknown;
}

export const deviceEvents = new EventChannel<DeviceEvent>("com.qz.mirelo/device_plugin_event");
