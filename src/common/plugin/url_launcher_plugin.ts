import { urlLauncherChannel } from "@/channels/url_launcher";

/** Opens what lies outside the app. */
export class URLLauncherPlugin {
  static readonly instance = new URLLauncherPlugin();

  private constructor() {}

  async openURL(url: string): Promise<boolean> {
    return (await urlLauncherChannel.invoke("openURL", { url })) === true;
  }

  async canOpenURL(url: string): Promise<boolean> {
    return (await urlLauncherChannel.invoke("canOpenURL", { url })) === true;
  }

  /** Opens the app's page in the phone's market. */
  async openAppMarket(): Promise<boolean> {
    return (await urlLauncherChannel.invoke("openAppMarket")) === true;
  }
}
