import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { phoneStore } from "@/common/util/learner";
import { platform } from "@/toolkit/platform";

const ownKey = "own_clipboard_hash";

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

  async setData(text: string): Promise<void> {
    const isWritten = platform.isIOS
      ? DevicePlugin.instance.setClipboardText(text)
      : platform.writeClipboard(text);
    await Promise.all([isWritten, noteOwn(text)]);
  },

  /** What the learner copies goes to the system's clipboard itself. */
  async copy(text: string): Promise<void> {
    await Promise.all([platform.writeClipboard(text), noteOwn(text)]);
  },

  /** Whether the app itself has put the text there, if need be before it was started. */
  async isOwn(text: string): Promise<boolean> {
    return (await phoneStore()).getString(ownKey) === (await hashOf(text));
  },
};

async function noteOwn(text: string): Promise<void> {
  const hash = await hashOf(text);
  await (await phoneStore()).setString(ownKey, hash);
}

/** What a learner copies is not for the phone's store. */
async function hashOf(text: string): Promise<string> {
  const hash = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(text));
  return String(new Uint8Array(hash));
}

async function mayLook(): Promise<boolean> {
  if (!SettingManager.instance.clipboardDetectEnable) return false;
  await AppSettingManager.instance.loadCompleter.promise;
  return AppSettingManager.instance.isClipboardOpen === true;
}
