import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { AppUpgradeManager } from "@/common/manager/app_upgrade_manager";
import { checkFeedbackReply } from "@/main/feedback_reply_dialog";
import { getPushConfigFromServer } from "@/common/manager/push_config_manager";

export { LaunchManager } from "@/main/manager/launch_manager";
export {
  backToAppFromNotificationSetting,
  needShowPushGuideDialog,
  showPushGuideDialog,
  showPushGuideFirstInstallIfNeeded,
} from "@/common/manager/push_config_manager";

/** Starts the managers that the first view can do without. */
export function startLaunchManagers(): void {
  void AppUpgradeManager.checkUpgradeIfNeeded();
  void checkFeedbackReply();
  void getPushConfigFromServer();
  void RTCConfigManager.instance.getRtcConfig();
}
