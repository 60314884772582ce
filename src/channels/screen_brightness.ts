/*
 * Lets the app tell the host whether the screen stays on.
 */
import { MethodChannel } from "@/toolkit/channel";

export const screenBrightnessChannel = new MethodChannel<{
  setScreenKeepOn(args: { keepOn: boolean }): void;
}>("com.qz.mirelo/screen_brightness_plugin");
