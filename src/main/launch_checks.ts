import { AppUpgradeManager } from "@/common/manager/app_upgrade_manager";
import { checkFeedbackReply } from "@/main/feedback_reply_dialog";
import { getPushConfigFromServer } from "@/common/manager/push_config_manager";

export { LaunchManager } from "@/common/manager/launch_manager";
export {
  backToAppFromNotificationSetting,
  needShowPushGuideDialog,
  showPushGuideDialog,
  showPushGuideFirstInstallIfNeeded,
} from "@/common/manager/push_config_manager";

/** Starts the managers that may have something to show. */
export function startLaunchManagers(): void {
  void AppUpgradeManager.checkUpgradeIfNeeded();
  void checkFeedbackReply();
  void getPushConfigFromServer();
}
