import { screenBrightnessChannel } from "@/channels/screen_brightness";
import type { Phone } from "./host";

export function serveScreenBrightness(phone: Phone): void {
  let keepsOn = false;
  let lock: WakeLockSentinel | undefined;
  let changes = Promise.resolve();

  const change = async () => {
    await lock?.release();
    // The browser refuses on a weak battery.
    lock = keepsOn ? await navigator.wakeLock?.request("screen").catch(() => undefined) : undefined;
  };
  const apply = () => (changes = changes.then(change));

  phone.serve(screenBrightnessChannel, {
    setScreenKeepOn: ({ keepOn }) => {
      keepsOn = keepOn;
      return apply();
    },
  });
  if (!phone.frame) return;
  // A lock ends with the page's time in front.
  document.addEventListener("visibilitychange", () => {
    if (!document.hidden) void apply();
  });
}
