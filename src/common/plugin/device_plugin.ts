/*
 * Asks the host about the phone and the installation, and handles the events that the host sends.
 * Replies that carry a value are checked first: some fall back to a default, others go through
 * `typedReply`, which rejects a wrong type. `listenEventChannel` has to be called for
 * notifications to open anything. It also starts the periodic check that ends the wait on
 * `pushDialogCompleter` if the host's own event does not.
 */
import { deviceChannel, type DeviceEvent, deviceEvents } from "@/channels/device";
import { deviceInfoChannel } from "@/channels/device_info";
import { booleanReply, typedReply } from "@/common/plugin/host_reply";
import { ClientAbTestHelper } from "@/common/util/client_ab_test_helper";
import { appFlags, openPageByUrl, showFeedbackReplayDialog } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asText, isMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { Timer } from "@/toolkit/timer";

/** A host that says nothing of the system's question keeps no dialog away for ever. */
const pushDialogPatience = 5000;

/**
 * A field is undefined when the host's reply has no usable value for it.
 */
export interface DeviceInfo {
  deviceID?: string | undefined;
  installID?: string | undefined;
  userID?: string | undefined;
}

/** What the host knows of the phone and of the app's installation. */
export class DevicePlugin {
  static readonly instance = new DevicePlugin();

  /**
   * Set by `getChannelName`; as long as it is undefined, `isLocalTest` is false.
   */
  channelName: string | undefined;

  /** Pending while iOS may be asking for push notifications; nothing must open over that. */
  pushDialogCompleter: Completer | undefined = new Completer();

  /**
   * Undefined until an iPhone has first been asked; the answer cannot change while the app runs,
   * so it is kept.
   */
  private ios14: boolean | undefined;

  private constructor() {}

  /** A developer's build. */
  get isLocalTest(): boolean {
    return this.channelName === "local_test";
  }

  async getDeviceInfo(): Promise<DeviceInfo> {
    const reply: unknown = await deviceChannel.invoke("getDeviceInfo");
    // A reply that is not a map counts as knowing nothing; callers get no error, only missing ids.
    if (!isMap(reply)) return {};
    const { deviceID, installID, userID } = reply;
    return { deviceID: asText(deviceID), installID: asText(installID), userID: asText(userID) };
  }

  /**
   * There is no default here: a reply of another type, such as the number 3, rejects with a
   * TypeError.
   */
  getVersionCode(): Promise<string | null> {
    return typedReply(deviceChannel.invoke("getVersionCode"), "string");
  }

  getUpdateVersionCode(): Promise<number | null> {
    return typedReply(deviceChannel.invoke("getUpdateVersionCode"), "number");
  }

  async getChannelName(): Promise<string | null> {
    const name = await typedReply(deviceChannel.invoke("getChannelName"), "string");
    // Kept for `isLocalTest`, which cannot wait for the host.
    this.channelName = name ?? undefined;
    return name;
  }

  getClipboardText(): Promise<string | null> {
    return typedReply(deviceChannel.invoke("getClipboardText"), "string");
  }

  async setClipboardText(text = ""): Promise<void> {
    await deviceChannel.invoke("setClipboardText", { text });
  }

  /** In bytes; 0 when it is unknown. */
  async getFreeDiskSpace(): Promise<number> {
    const space = await deviceChannel.invoke("getFreeDiskSpace");
    // Null, text and fractions all count as unknown.
    return Number.isInteger(space) ? Number(space) : 0;
  }

  async setAppBadgeNumber(number: number): Promise<void> {
    await deviceChannel.invoke("setAppBadgeNumber", { number });
  }

  async isNotificationEnabled(): Promise<boolean> {
    return booleanReply(deviceChannel.invoke("isNotificationEnabled"));
  }

  async gotoNotificationSetting(): Promise<void> {
    // Set before the host is called, because the app may be left as soon as the settings open.
    appFlags.leaveAppToNotificationSetting = true;
    await deviceChannel.invoke("gotoNotificationSetting");
  }

  /** True asks for white icons. */
  async setStatusBarStyle(mode: boolean): Promise<void> {
    await deviceChannel.invoke("setStatusBarStyle", { mode });
  }

  isLaunchedByFeedbackNotification(): Promise<boolean | null> {
    return typedReply(deviceChannel.invoke("isLaunchedByFeedbackNotification"), "boolean");
  }

  /** In milliseconds since the epoch. */
  getLaunchStartTime(): Promise<number | null> {
    return typedReply(deviceChannel.invoke("getLaunchStartTime"), "number");
  }

  /** "yes" when the speaking tab opens on practice with the machine. */
  async launchTabAtMachine(): Promise<string | null> {
    const helper = ClientAbTestHelper.instance;
    // The stored choice has to be loaded first, or `tabAtMachine` could still be empty and the
    // host would be asked although a tester has chosen.
    await helper.loadData();
    return helper.tabAtMachine ?? typedReply(deviceChannel.invoke("launchTabAtMachine"), "string");
  }

  vibrate(): void {
    void deviceChannel.invoke("vibrate");
  }

  /** Whether the notch reaches into pages that fill the screen. */
  async isShittyNotch(): Promise<boolean> {
    // The answer comes inside a map; no map or no `result` gives false.
    return (await deviceChannel.invoke("isShittyNotch", {}))?.result === true;
  }

  /** iOS 14 or later. */
  async isIOS14(): Promise<boolean> {
    if (!platform.isIOS) return false;
    // The host is asked once. Calls that come before its first answer each ask for themselves,
    // with the same result.
    if (this.ios14 === undefined) {
      const info = await deviceInfoChannel.invoke("read");
      // Only the part before the first dot counts: "14.2" gives 14, which is above 13, and "13.7"
      // gives 13, which is not.
      const [major] = (info?.systemVersion ?? "").split(".");
      this.ios14 = Number(major) > 13;
    }
    return this.ios14;
  }

  listenEventChannel(): void {
    deviceEvents.stream.listen(
      (event) => this.onEvent(event),
      () => {},
    );
    // Every five seconds the wait is ended if the app is in front. The check keeps running while
    // the app is inactive, so a learner may take as long as she likes to answer the system.
    Timer.periodic(pushDialogPatience, (timer) => {
      // While the system asks something, the app is inactive.
      if (platform.lifecycle === "resumed") this.pushDialogGone();
      // Checked after the step above, so the round that ends the wait also stops the timer. If the
      // host's event came first, the next round stops it.
      if (!this.pushDialogCompleter) timer.cancel();
    });
  }

  /**
   * Called by both the event and the timer, so it must bear repeating: the second call finds no
   * completer. Those who already wait hold the promise itself and are released by `complete`, even
   * though the field is cleared.
   */
  private pushDialogGone(): void {
    this.pushDialogCompleter?.complete();
    this.pushDialogCompleter = undefined;
  }

  private onEvent(event: DeviceEvent | null): void {
    // A null event and methods without a case are ignored.
    switch (event?.method) {
      case "pushWithOpenUrl":
        // A missing link is passed on and does not throw; only a value of another type does.
        openPushed(event.args ?? "");
        break;
      case "showFeedbackReplayDialog":
        void showFeedbackReplayDialog();
        break;
      case "iOSSystemPushDialogDisappeared":
        void Alog.info("DevicePlugin", "on event PushDialogDisappeared.");
        this.pushDialogGone();
        break;
    }
  }
}

/**
 * The event's type promises text, but the value comes from the host, so it is checked again here.
 */
function openPushed(url: unknown): void {
  if (typeof url !== "string") throw new TypeError("A notification came without a link");
  void openPageByUrl(url, { enterFrom: "notification" });
}
