import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface DeviceMethods {
  /** Ids of the phone, of the installation, and a number for whoever uses it; never an account. */
  getDeviceInfo(): { deviceID?: string; installID?: string; userID?: string };
  /** The version's name, as learners read it: "1.0.0". */
  getVersionCode(): string;
  /**
   * The number that grows with each version. It is above 22200: partners send a lost score again
   * only to such a version.
   */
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
  /** Whether a tap on an answer to feedback started the app. */
  isLaunchedByFeedbackNotification(): boolean;
  /** In milliseconds since the epoch. */
  getLaunchStartTime(): number;
  /** "yes" when the speaking tab opens on practice with the machine. */
  launchTabAtMachine(): string;
  vibrate(): void;
  /** Whether the notch reaches into pages that fill the screen. */
  isShittyNotch(args: NoArguments): { result: boolean };
}

export const deviceChannel = new MethodChannel<DeviceMethods>("com.qz.mirelo/device_plugin");

/** What comes before the app listens is kept for it. */
export type DeviceEvent =
  /**
   * The learner has tapped a notification, also one that started the app. `args` is the service's
   * link, such as "plorbkit1555://BalancePage"; `main/util/page_links.ts` has them all.
   */
  | { method: "pushWithOpenUrl"; args?: string }
  /** She has tapped the answer to her feedback. */
  | { method: "showFeedbackReplayDialog" }
  /**
   * iOS asks nothing about notifications, or no longer: told after every start, once the app
   * listens. Nothing opens before that.
   */
  | { method: "iOSSystemPushDialogDisappeared" };

export const deviceEvents = new EventChannel<DeviceEvent>("com.qz.mirelo/device_plugin_event");
