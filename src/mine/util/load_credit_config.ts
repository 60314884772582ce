import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { QZToast } from "@/common/component/toast";
import type { CreditConfig } from "@/common/model/credit_config";

/** The rules for points; says so when there are none to be had. */
export async function loadCreditConfig(): Promise<CreditConfig | undefined> {
  const config = (await RTCConfigManager.instance.getRtcConfig())?.creditConfig;
  if (!config) QZToast.showToast("数据加载失败, 请重新进入");
  return config;
}
