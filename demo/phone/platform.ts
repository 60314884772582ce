import { platformChannel } from "@/toolkit/platform_channel";
import { askForCalendar, calendarPermission, showAppSettings } from "./calendar_permission";
import { Clipboard } from "./clipboard";
import type { Phone } from "./host";
import { permissionStatus, requestPermission } from "./permissions";

export function servePlatform(phone: Phone): void {
  const clipboard = new Clipboard();
  phone.serve(platformChannel, {
    start: () => ({
      platform: phone.platform,
      lifecycle: phone.lifecycleState,
      screen: phone.screenState,
    }),
    closeApp: () => phone.closeApp(),
    setOrientation: ({ orientation }) => phone.frame?.turn(orientation),
    setSystemBars: (bars) => phone.frame?.setSystemBars(bars),
    permissionStatus: ({ permission }) =>
      permission === "calendar" ? calendarPermission() : permissionStatus(permission),
    requestPermission: ({ permission }) =>
      permission === "calendar" ? askForCalendar(phone) : requestPermission(permission),
    openSettings: () => showAppSettings(phone),
    readClipboard: () => clipboard.read(),
    writeClipboard: ({ text }) => clipboard.write(text),
    haptic: ({ kind }) => void navigator.vibrate?.(kind === "selection" ? 10 : 30),
  });
}
