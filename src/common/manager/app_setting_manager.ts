import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { advancedGet, advancedPost, post } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asBool, type JsonMap } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const pushKey = "enablePushNotification";
const autoPlayKey = "autoPlayViaWWAN";
const clipboardKey = "clipboardDetectEnable";
const dovraKey = "dovraEnabled";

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
  private devicePreference: JsonMap = {};

  private constructor() {}

  async getSettings({ fetchRemote = false } = {}): Promise<void> {
    const preferences = await Preferences.instance();
    const isPushWanted = preferences.getBool(pushKey) ?? true;
    const isPermitted = await DevicePlugin.instance.isNotificationEnabled().catch(() => false);
    this.enablePushNotification = isPushWanted && isPermitted;
    if (fetchRemote) await this.fetchDevicePreference();
    const remote = fetchRemote ? asBool(this.devicePreference.is_clipboard_open) : undefined;
    if (remote !== undefined) await preferences.setBool(clipboardKey, remote);
    this.isClipboardOpen = remote ?? preferences.getBool(clipboardKey) ?? true;
    this.autoPlayViaWWAN = preferences.getBool(autoPlayKey) ?? false;
    this.dovraEnabled = preferences.getBool(dovraKey) ?? false;
    this.loadCompleter.complete();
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
      result = await preferences.setBool(pushKey, enablePushNotification);
      this.savePushEnableToServer(enablePushNotification);
    }
    if (autoPlayViaWWAN !== undefined) {
      result = await preferences.setBool(autoPlayKey, autoPlayViaWWAN);
      this.autoPlayViaWWAN = autoPlayViaWWAN;
    }
    if (clipboardDetectEnable !== undefined) {
      void preferences.setBool(clipboardKey, clipboardDetectEnable);
      this.isClipboardOpen = clipboardDetectEnable;
      this.devicePreference.is_clipboard_open = clipboardDetectEnable;
      result = await this.updateDevicePreference();
    }
    return result;
  }

  async switchDovra(enabled: boolean): Promise<boolean> {
    return (await Preferences.instance()).setBool(dovraKey, enabled);
  }

  debug(message: unknown): void {
    void Alog.debug("app_setting", textOf(message));
  }

  private savePushEnableToServer(enabled: boolean): void {
    const params = { is_open: enabled ? 1 : 0 };
    this.debug(params);
    const log = (reply: unknown) => this.debug(reply);
    void post(`/qz_user/v1/msg_push?is_open=${params.is_open}`, log, {
      params,
      errorCallback: log,
    });
  }

  private fetchDevicePreference(): Promise<void> {
    return new Promise((resolve) => {
      const done = (preference: JsonMap) => {
        this.devicePreference = preference;
        resolve();
      };
      const onFailure = (message: string) => {
        this.debug(`get device preference error: ${message}`);
        resolve();
      };
      void advancedGet("/qz_user/v1/get_device_preference", (data) => data, done, { onFailure });
    });
  }

  private updateDevicePreference(): Promise<boolean> {
    return new Promise((resolve) => {
      const onFailure = (message: string) => {
        this.debug(`update device preference error: ${message}`);
        resolve(false);
      };
      void advancedPost(
        "/qz_user/v1/update_device_preference",
        (data) => data,
        () => resolve(true),
        { params: { ...this.devicePreference }, nullResultTolerance: true, onFailure },
      );
    });
  }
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
