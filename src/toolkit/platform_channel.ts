import { EventChannel, MethodChannel } from "@/toolkit/channel";

export type LifecycleState = "resumed" | "inactive" | "paused" | "detached";
export type Orientation = "portraitUp" | "landscapeLeft" | "landscapeRight";
export type Permission =
  | "camera"
  | "microphone"
  | "photos"
  | "calendar"
  | "location"
  | "notification";
export type PermissionStatus = "granted" | "denied" | "permanentlyDenied" | "undetermined";

export interface Insets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

export interface ScreenState {
  /** The system's bars, the notch and the home indicator. */
  padding: Insets;
  keyboardHeight: number;
  textScale: number;
  /** The learner uses a screen reader: things appear at once instead of moving in. */
  accessibleNavigation: boolean;
}

/** Colours are 0xAARRGGBB; what is left out stays as it is. */
export interface SystemBars {
  statusBarColor?: number;
  statusBarIcons?: "light" | "dark";
  navigationBarColor?: number;
}

export interface PlatformMethods {
  /** The app's first message: what the page before has called for and listened to is over. */
  start(): { platform: "android" | "ios"; lifecycle: LifecycleState; screen: ScreenState };
  closeApp(): void;
  setOrientation(args: { orientation: Orientation }): void;
  setSystemBars(args: SystemBars): void;
  permissionStatus(args: { permission: Permission }): PermissionStatus;
  requestPermission(args: { permission: Permission }): PermissionStatus;
  openSettings(): boolean;
  readClipboard(): string;
  writeClipboard(args: { text: string }): void;
  haptic(args: { kind: Haptic }): void;
}

export type Haptic = "selection" | "longPress" | "heavyImpact";

interface PlatformHostCalls {
  /**
   * The back key. Answers false when the app has nothing to close: the host then closes it. The
   * answer may take as long as a learner thinks about a question.
   */
  back(): boolean;
}

type PlatformEvent =
  | { type: "lifecycle"; state: LifecycleState }
  | { type: "screen"; screen: ScreenState }
  | { type: "memoryWarning" };

export const platformChannel = new MethodChannel<PlatformMethods, PlatformHostCalls>("platform");
export const platformEvents = new EventChannel<PlatformEvent>("platform_events");
