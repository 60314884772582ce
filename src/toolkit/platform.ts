import { Derived, Live } from "@/toolkit/live";
import {
  type Haptic,
  type LifecycleState,
  type Orientation,
  type Permission,
  type PermissionStatus,
  platformChannel,
  platformEvents,
  type SystemBars,
} from "@/toolkit/platform_channel";
import { setScreenState } from "@/toolkit/screen";
import { Stream } from "@/toolkit/stream";

/** The phone's own services, and what it tells the app of itself. */
class Platform {
  private system: "android" | "ios" = "android";
  private readonly state = new Live<LifecycleState>("resumed");

  /** Every change of the app's life cycle, at once and in order. */
  readonly lifecycleChanges = new Stream<LifecycleState>();
  /** A question of the phone's own over the app does not send it to the background. */
  readonly isInForeground: Readonly<Live<boolean>> = new Derived(
    () => this.state.value === "resumed" || this.state.value === "inactive",
  );
  readonly memoryWarnings = new Stream<void>();

  get isIOS(): boolean {
    return this.system === "ios";
  }

  get isAndroid(): boolean {
    return this.system === "android";
  }

  get lifecycle(): LifecycleState {
    return this.state.value;
  }

  /** `onBack` answers the back key: false lets the host close the app. */
  async start(onBack: () => Promise<boolean>): Promise<void> {
    platformChannel.handle({ back: onBack });
    // A host begins anew with this call, and forgets who listens.
    const reply = platformChannel.invoke("start");
    platformEvents.stream.listen((event) => {
      if (event.type === "lifecycle") this.changeLifecycle(event.state);
      else if (event.type === "screen") setScreenState(event.screen);
      else this.memoryWarnings.add();
    });
    const start = await reply;
    if (!start) return;
    this.system = start.platform;
    this.state.value = start.lifecycle;
    setScreenState(start.screen);
  }

  closeApp(): void {
    void platformChannel.invoke("closeApp");
  }

  async setOrientation(orientation: Orientation): Promise<void> {
    await platformChannel.invoke("setOrientation", { orientation });
  }

  async setSystemBars(bars: SystemBars): Promise<void> {
    await platformChannel.invoke("setSystemBars", bars);
  }

  async permissionStatus(permission: Permission): Promise<PermissionStatus> {
    return (await platformChannel.invoke("permissionStatus", { permission })) ?? "undetermined";
  }

  async requestPermission(permission: Permission): Promise<PermissionStatus> {
    return (await platformChannel.invoke("requestPermission", { permission })) ?? "denied";
  }

  async openSettings(): Promise<boolean> {
    return (await platformChannel.invoke("openSettings")) ?? false;
  }

  async readClipboard(): Promise<string> {
    return (await platformChannel.invoke("readClipboard")) ?? "";
  }

  async writeClipboard(text: string): Promise<void> {
    await platformChannel.invoke("writeClipboard", { text });
  }

  haptic(kind: Haptic): void {
    void platformChannel.invoke("haptic", { kind });
  }

  private changeLifecycle(state: LifecycleState): void {
    if (state === this.state.value) return;
    this.state.value = state;
    this.lifecycleChanges.add(state);
  }
}

export const platform = new Platform();
