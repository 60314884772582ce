import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { advancedGet, advancedPost, post } from "@/common/util/http_util";
import { LocalSemaphore } from "@/common/util/semaphore";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asBool, type JsonMap } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const pushKey = "enablePushNotification";
const autoPlayKey = "autoPlayViaWWAN";
const clipboardKey = "clipboardDetectEnable";
const dovraKey = "dovraEnabled";

/** Marks a choice that the service has not heard of yet. */
const unsent = (key: string) => `${key}Unsent`;

/** The learner's own switches; unset until they have been loaded. */
export class AppSettingManager {
  static readonly instance = new AppSettingManager();

  /** Wanted by the learner and permitted by the phone. */
  enablePushNotification: boolean | undefined;
  autoPlayViaWWAN: boolean | undefined;
  isClipboardOpen: boolean | undefined;
  /** Sends the analytics to the server that verifies them. */
  redirectLog = false;
  /** The test environment. */
  dovraEnabled = false;
  readonly loadCompleter = new Completer();

  // The service gets back all that it sent, also what this app does not know.
  private devicePreference: JsonMap | undefined;
  // One exchange at a time, or an older one could undo a later choice.
  private readonly preferenceTurn = new LocalSemaphore(1);
  private readonly pushTurn = new LocalSemaphore(1);

  private constructor() {}

  async getSettings({ fetchRemote = false } = {}): Promise<void> {
    await this.readStored();
    if (fetchRemote) {
      void this.sendPushChoice();
      await this.syncDevicePreference({ fetch: true });
      await this.readStored();
    }
    this.loadCompleter.complete();
  }

  /** Whether the learner has said yes or no to messages. */
  async hasChosenPush(): Promise<boolean> {
    return (await Preferences.instance()).containsKey(pushKey);
  }

  private async readStored(): Promise<void> {
    const preferences = await Preferences.instance();
    const isPermitted = await DevicePlugin.instance.isNotificationEnabled().catch(() => false);
    this.enablePushNotification = isPermitted && (preferences.getBool(pushKey) ?? true);
    this.isClipboardOpen = preferences.getBool(clipboardKey) ?? true;
    this.autoPlayViaWWAN = preferences.getBool(autoPlayKey) ?? false;
    this.dovraEnabled = preferences.getBool(dovraKey) ?? false;
  }

  /** Answers whether the last change was stored; undefined when nothing had to change. */
  async updateSettings(changes: {
    autoPlayViaWWAN?: boolean;
    clipboardDetectEnable?: boolean;
    enablePushNotification?: boolean;
  }): Promise<boolean | undefined> {
    const { autoPlayViaWWAN, clipboardDetectEnable, enablePushNotification } = changes;
    if (Object.values(changes).every((value) => value === undefined)) return true;
    const preferences = await Preferences.instance();
    let result: boolean | undefined;
    if (
      enablePushNotification !== undefined &&
      enablePushNotification !== preferences.getBool(pushKey)
    ) {
      void preferences.setBool(unsent(pushKey), true);
      result = await preferences.setBool(pushKey, enablePushNotification);
      void this.sendPushChoice();
    }
    if (autoPlayViaWWAN !== undefined) {
      result = await preferences.setBool(autoPlayKey, autoPlayViaWWAN);
      this.autoPlayViaWWAN = autoPlayViaWWAN;
    }
    if (clipboardDetectEnable !== undefined) {
      void preferences.setBool(unsent(clipboardKey), true);
      void preferences.setBool(clipboardKey, clipboardDetectEnable);
      this.isClipboardOpen = clipboardDetectEnable;
      result = await this.syncDevicePreference();
    }
    return result;
  }

  async switchDovra(enabled: boolean): Promise<boolean> {
    return (await Preferences.instance()).setBool(dovraKey, enabled);
  }

  debug(message: unknown): void {
    void Alog.debug("app_setting", textOf(message));
  }

  private sendPushChoice(): Promise<boolean> {
    return this.pushTurn.run(() => sendChoice(pushKey, (isOn) => this.postPush(isOn)));
  }

  /** Answers whether both sides agree. */
  private syncDevicePreference({ fetch = false } = {}): Promise<boolean> {
    return this.preferenceTurn.run(async () => {
      const preferences = await Preferences.instance();
      if (fetch || !this.devicePreference) {
        const preference = await this.fetchDevicePreference();
        if (!preference) return false;
        this.devicePreference = preference;
        const isOpen = asBool(preference.is_clipboard_open);
        if (isOpen !== undefined && !preferences.containsKey(unsent(clipboardKey))) {
          void preferences.setBool(clipboardKey, isOpen);
        }
      }
      return sendChoice(clipboardKey, (isOpen) => {
        this.devicePreference = { ...this.devicePreference, is_clipboard_open: isOpen };
        return this.postDevicePreference(this.devicePreference);
      });
    });
  }

  private postPush(isOn: boolean): Promise<boolean> {
    const params = { is_open: isOn ? 1 : 0 };
    this.debug(params);
    return new Promise((resolve) => {
      const handle = (reply: JsonMap) => {
        this.debug(reply);
        resolve(reply.code === 0);
      };
      const errorCallback = (message: string) => {
        this.debug(message);
        resolve(false);
      };
      const path = `/qz_user/v1/msg_push?is_open=${params.is_open}`;
      void post(path, handle, { params, errorCallback });
    });
  }

  private fetchDevicePreference(): Promise<JsonMap | undefined> {
    return new Promise((resolve) => {
      const onFailure = (message: string) => {
        this.debug(`get device preference error: ${message}`);
        resolve(undefined);
      };
      void advancedGet(
        "/qz_user/v1/get_device_preference",
        (data) => data,
        // A new phone has none yet.
        (preference) => resolve(preference ?? {}),
        { nullResultTolerance: true, onFailure },
      );
    });
  }

  private postDevicePreference(preference: JsonMap): Promise<boolean> {
    return new Promise((resolve) => {
      const onFailure = (message: string) => {
        this.debug(`update device preference error: ${message}`);
        resolve(false);
      };
      void advancedPost(
        "/qz_user/v1/update_device_preference",
        (data) => data,
        () => resolve(true),
        { params: { ...preference }, nullResultTolerance: true, onFailure },
      );
    });
  }
}

/** Tells the service of a choice that it has not heard of. */
async function sendChoice(
  key: string,
  send: (isOn: boolean) => Promise<boolean>,
): Promise<boolean> {
  const preferences = await Preferences.instance();
  if (!preferences.containsKey(unsent(key))) return true;
  const choice = preferences.getBool(key) ?? true;
  const isSent = await send(choice);
  // The learner may have changed it back meanwhile.
  if (isSent && preferences.getBool(key) === choice) preferences.remove(unsent(key));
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
