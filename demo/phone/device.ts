/*
 * Answers the app's questions about the device: ids, version, clipboard, disk space, notifications
 * and bars. Some answers are fixed, some come from the browser, and the clipboard is passed on to
 * the platform channel. On iOS it also reports that the system's question about notifications has
 * gone.
 */
import { deviceChannel, deviceEvents } from "@/channels/device";
import { platformChannel, type PlatformMethods } from "@/toolkit/platform_channel";
import type { Phone } from "./host";
import { areNotificationsAllowed, showNotificationSetting } from "./notification_setting";

const version = { name: "1.0.0", code: 22300 };

export function serveDevice(phone: Phone): void {
  // Goes through the phone's own answers, so both channels work on the same clipboard.
  const platform = (method: keyof PlatformMethods, args: unknown = null) =>
    phone.answerCall({ channel: platformChannel.name, method, args });

  phone.serve(deviceChannel, {
    getDeviceInfo: () => ({
      deviceID: lastingId("phone/device_id"),
      installID: lastingId("phone/install_id"),
      userID: lastingId("phone/user_id"),
    }),
    getVersionCode: () => version.name,
    getUpdateVersionCode: () => version.code,
    getChannelName: () => (import.meta.env.DEV ? "local_test" : "official"),
    getClipboardText: async () => String(await platform("readClipboard")),
    setClipboardText: async ({ text }) => void (await platform("writeClipboard", { text })),
    getFreeDiskSpace: async () => {
      // Safari before 17 does not tell.
      const { quota = 10e9, usage = 0 } = (await navigator.storage?.estimate?.()) ?? {};
      // Both numbers are in bytes; where the browser tells nothing, the defaults give 10e9 free.
      return quota - usage;
    },
    // The `?.` covers browsers without badges, and the `catch` a refusal.
    setAppBadgeNumber: ({ number }) => void navigator.setAppBadge?.(number).catch(() => {}),
    isNotificationEnabled: () => areNotificationsAllowed(),
    gotoNotificationSetting: () => showNotificationSetting(phone),
    setStatusBarStyle: ({ mode }) =>
      phone.frame?.setSystemBars({ statusBarIcons: mode ? "light" : "dark" }),
    isLaunchedByFeedbackNotification: () => false,
    getLaunchStartTime: () => performance.timeOrigin,
    launchTabAtMachine: () => "no",
    vibrate: () => void navigator.vibrate?.(200),
    isShittyNotch: () => ({ result: false }),
  });

  tellPushPromptGone(phone);
}

function lastingId(key: string): string {
  // Made on first use, a random 32-bit number as text, and the same from then on, until the
  // browser's storage is cleared.
  const id = localStorage.getItem(key) ?? String(crypto.getRandomValues(new Uint32Array(1))[0]);
  localStorage.setItem(key, id);
  return id;
}

/** After a start the system may ask about notifications, before or after the app listens. */
function tellPushPromptGone(phone: Phone): void {
  // Told three times, since the app may not listen yet at the first.
  for (const delay of [1000, 4000, 12_000]) {
    setTimeout(() => {
      // The platform is looked at when the timer fires, not when it is set.
      if (phone.platform !== "ios") return;
      phone.emit(deviceEvents, { method: "iOSSystemPushDialogDisappeared" });
    }, delay);
  }
}
