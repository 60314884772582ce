import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { platform } from "@/toolkit/platform";

let ownText: string | undefined;

/** The clipboard for share tokens and invitation codes. */
export const QZClipboard = {
  /**
   * Null when there is nothing, or when the learner has not allowed the app to look by itself;
   * `manual` is a look that the learner asked for.
   */
  async getData({ manual = false } = {}): Promise<string | null> {
    if (!platform.isIOS) return (await platform.readClipboard()) || null;
    const device = DevicePlugin.instance;
    if (!manual && (await device.isIOS14()) && !(await mayLook())) return null;
    return device.getClipboardText();
  },

  setData(text: string): Promise<void> {
    ownText = text;
    return platform.isIOS
      ? DevicePlugin.instance.setClipboardText(text)
      : platform.writeClipboard(text);
  },

  /** What the learner copies goes to the system's clipboard itself. */
  copy(text: string): Promise<void> {
    ownText = text;
    return platform.writeClipboard(text);
  },

  /** Whether the app itself has put the text there. */
  isOwn: (text: string): boolean => text === ownText,
};

async function mayLook(): Promise<boolean> {
  if (!SettingManager.instance.clipboardDetectEnable) return false;
  await AppSettingManager.instance.loadCompleter.promise;
  return AppSettingManager.instance.isClipboardOpen === true;
}
