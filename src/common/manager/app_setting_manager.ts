import type { DataFrom } from "@/channels/service/route";
import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { askFor, get, post } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { LocalSemaphore } from "@/common/util/semaphore";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asBool } from "@/toolkit/json";
import { Live } from "@/toolkit/live";
import { textOf } from "@/toolkit/text_of";

const pushKey = "enablePushNotification";
const autoPlayKey = "autoPlayViaWWAN";
const clipboardKey = "clipboardDetectEnable";
const dovraKey = "dovraEnabled";

/** Marks a choice that the service has not heard of yet. */
const unsent = (key: string) => `${key}Unsent`;

interface Switches {
  [pushKey]?: boolean;
  [autoPlayKey]?: boolean;
  [clipboardKey]?: boolean;
}

/** The phone's switches; unset until they have been loaded. A view that reads them follows them. */
export class AppSettingManager {
  static readonly instance = new AppSettingManager();

  /** Sends the analytics to the server that verifies them. */
  redirectLog = false;
  /** The test environment. */
  dovraEnabled = false;
  readonly loadCompleter = new Completer();

  private readonly switches = new Live<Switches>({});
  // The service gets back all that it sent, also what this app does not know.
  private devicePreference: DataFrom<"GET /qz_user/v1/get_device_preference"> | undefined;
  // One exchange at a time, or an older one could undo a later choice.
  private readonly preferenceTurn = new LocalSemaphore(1);
  private readonly pushTurn = new LocalSemaphore(1);
  private followsNetwork = false;

  private constructor() {}

  /** Wanted by the learner and permitted by the phone. */
  get enablePushNotification(): boolean | undefined {
    return this.switches.value[pushKey];
  }

  get autoPlayViaWWAN(): boolean | undefined {
    return this.switches.value[autoPlayKey];
  }

  get isClipboardOpen(): boolean | undefined {
    return this.switches.value[clipboardKey];
  }

  async getSettings({ fetchRemote = false } = {}): Promise<void> {
    await this.readStored();
    if (fetchRemote) {
      this.followNetwork();
      void this.sendPushChoice();
      await this.syncDevicePreference({ fetch: true });
      await this.readStored();
    }
    this.loadCompleter.complete();
  }

  /** Whether the learner has said yes or no to messages. */
  async hasChosenPush(): Promise<boolean> {
    return (await phoneStore()).containsKey(pushKey);
  }

  private async readStored(): Promise<void> {
    const isPermitted = await DevicePlugin.instance.isNotificationEnabled().catch(() => false);
    const store = await phoneStore();
    this.dovraEnabled = store.getBool(dovraKey) ?? false;
    this.switches.value = {
      [pushKey]: isPermitted && (store.getBool(pushKey) ?? true),
      [autoPlayKey]: store.getBool(autoPlayKey) ?? false,
      [clipboardKey]: store.getBool(clipboardKey) ?? true,
    };
  }

  /** Answers whether the last change was stored; undefined when nothing had to change. */
  async updateSettings(changes: Switches): Promise<boolean | undefined> {
    const { autoPlayViaWWAN, clipboardDetectEnable, enablePushNotification } = changes;
    if (Object.values(changes).every((value) => value === undefined)) return true;
    const store = await phoneStore();
    this.switches.value = { ...this.switches.value, ...changes };
    let result: boolean | undefined;
    if (enablePushNotification !== undefined && enablePushNotification !== store.getBool(pushKey)) {
      void store.setBool(unsent(pushKey), true);
      result = await store.setBool(pushKey, enablePushNotification);
      void this.sendPushChoice();
    }
    if (autoPlayViaWWAN !== undefined) {
      result = await store.setBool(autoPlayKey, autoPlayViaWWAN);
    }
    if (clipboardDetectEnable !== undefined) {
      void store.setBool(unsent(clipboardKey), true);
      void store.setBool(clipboardKey, clipboardDetectEnable);
      result = await this.syncDevicePreference();
    }
    return result;
  }

  async switchDovra(enabled: boolean): Promise<boolean> {
    return (await phoneStore()).setBool(dovraKey, enabled);
  }

  debug(message: unknown): void {
    void Alog.debug("app_setting", textOf(message));
  }

  private followNetwork(): void {
    if (this.followsNetwork) return;
    this.followsNetwork = true;
    ReachabilityPlugin.instance.onReachabilityChanged.listen((status) => {
      if (status !== NetworkStatus.notReachable) void this.sendChoices();
    });
  }

  /** What could not be sent when it was chosen. */
  private async sendChoices(): Promise<void> {
    void this.sendPushChoice();
    if ((await phoneStore()).containsKey(unsent(clipboardKey))) void this.syncDevicePreference();
  }

  private sendPushChoice(): Promise<boolean> {
    return this.pushTurn.run(() => sendChoice(pushKey, postPush));
  }

  /** Answers whether both sides agree. */
  private syncDevicePreference({ fetch = false } = {}): Promise<boolean> {
    return this.preferenceTurn.run(async () => {
      const store = await phoneStore();
      if (fetch || !this.devicePreference) {
        // A new phone has none yet.
        const preference = await askFor(get, "/qz_user/v1/get_device_preference", (data) => data);
        if (typeof preference === "string") return false;
        this.devicePreference = preference;
        const isOpen = asBool(preference.is_clipboard_open);
        if (isOpen !== undefined && !store.containsKey(unsent(clipboardKey))) {
          void store.setBool(clipboardKey, isOpen);
        }
      }
      return sendChoice(clipboardKey, (isOpen) => {
        const preference = { ...this.devicePreference, is_clipboard_open: isOpen };
        this.devicePreference = preference;
        return postDevicePreference(preference);
      });
    });
  }
}

async function postPush(isOn: boolean): Promise<boolean> {
  const params = { is_open: isOn ? 1 : 0 };
  const path = `/qz_user/v1/msg_push?is_open=${params.is_open}` as const;
  return (await askFor(post, path, () => null, params)) === null;
}

async function postDevicePreference(preference: { is_clipboard_open: boolean }): Promise<boolean> {
  const path = "/qz_user/v1/update_device_preference";
  return (await askFor(post, path, () => null, { ...preference })) === null;
}

/** Tells the service of a choice that it has not heard of. */
async function sendChoice(
  key: string,
  send: (isOn: boolean) => Promise<boolean>,
): Promise<boolean> {
  const store = await phoneStore();
  if (!store.containsKey(unsent(key))) return true;
  const choice = store.getBool(key) ?? true;
  const isSent = await send(choice);
  // The learner may have changed it back meanwhile.
  if (isSent && store.getBool(key) === choice) store.remove(unsent(key));
  return isSent;
}

/** Answers true only when the learner really wants the clipboard left alone. */
export async function showDisableClipboardDetectDialog(): Promise<boolean> {
  const answer = await showCustomizedDialog({
    text: "关闭剪贴板读取，会影响课程兑换",
    left: "确认关闭",
    right: "暂不关闭",
    forceShow: true,
  });
  return answer === "确认关闭";
}
