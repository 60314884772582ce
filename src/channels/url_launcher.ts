/*
 * Types the host calls about opening addresses, each of which answers a boolean.
 */
import { MethodChannel } from "@/toolkit/channel";

export const urlLauncherChannel = new MethodChannel<{
  openURL(args: { url: string }): boolean;
  canOpenURL(args: { url: string }): boolean;
  openAppMarket(): boolean;
}>("com.edu.qz.mirelo/url_launcher_plugin");
