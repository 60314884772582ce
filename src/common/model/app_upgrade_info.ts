import type { DataFrom } from "@/channels/service/route";
import { asInt, asText } from "@/toolkit/json";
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
  /** A package, or on iOS a page. Where it is empty, the phone's market has the version. */
  downloadAddr: string;
  buttonText: string[];
}

export const upgradeNow = "立即更新";

export function readUpgradeInfo(json: DataFrom<"GET /qz_user/v1/update_info">): AppUpgradeInfo {
  const labels = Array.isArray(json.button_text) ? json.button_text : [];
  const buttonText = labels.map((label) => asText(label) ?? "");
  const address = asText(platform.isIOS ? json.ios_download_addr : json.download_addr) ?? "";
  return {
    version: asText(json.version) ?? "",
    status: Math.min(Math.max((asInt(json.status) ?? 1) - 1, 0), 2),
    desc: asText(json.desc) ?? "",
    // On any other way the package could be exchanged for another one.
    downloadAddr: /^https:/i.test(address) ? address : "",
    // A button without a label declines, so the version could not be had.
    buttonText: buttonText.some(Boolean) ? buttonText : [upgradeNow],
  };
}
