import { asInt, asText, type JsonMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

export enum AppUpgradeOption {
  none,
  recommend,
  force,
}

/** The version that the service offers. */
export interface AppUpgradeInfo {
  version: string;
  status: AppUpgradeOption;
  desc: string;
  /** A package, or on iOS a page. */
  downloadAddr: string;
  buttonText: string[];
}

export const upgradeNow = "立即更新";

export function readUpgradeInfo(json: JsonMap): AppUpgradeInfo {
  const status = Math.min(Math.max((asInt(json.status) ?? 1) - 1, 0), 2);
  const labels = Array.isArray(json.button_text) ? json.button_text : [""];
  const buttonText = labels.map((label) => asText(label) ?? "");
  // Its only button would end the app at every start.
  const isMute = status === AppUpgradeOption.force && !buttonText.some(Boolean);
  return {
    version: asText(json.version) ?? "",
    status,
    desc: asText(json.desc) ?? "",
    downloadAddr: asText(platform.isIOS ? json.ios_download_addr : json.download_addr) ?? "",
    buttonText: isMute ? [upgradeNow] : buttonText,
  };
}
