/*
 * Gathers what can wait until the first view is up, so that one import brings the launch checks
 * and the push guide along. The two imports without names are there for what loading them does,
 * and would be lost if they were dropped as unused.
 */
import "@/chat/manager/call/ended_chats";
import { ChatDialogManager } from "@/chat/manager/chat_dialog_manager";
import { learningValueConfig } from "@/chat/manager/learning_value_config_manager";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { AppUpgradeManager } from "@/common/manager/app_upgrade_manager";
import { getPushConfigFromServer } from "@/common/manager/push_config_manager";
import "@/course/manager/course_manager";
import { VideoUploadManager } from "@/course/manager/video_upload_manager";
import { checkFeedbackReply } from "@/main/feedback_reply_dialog";
import { WordHeroManager } from "@/word/manager/word_hero_manager";

export { LaunchManager } from "@/main/manager/launch_manager";
export {
  backToAppFromNotificationSetting,
  needShowPushGuideDialog,
  showPushGuideDialog,
  showPushGuideFirstInstallIfNeeded,
} from "@/common/manager/push_config_manager";

/** Starts the managers that the first view can do without. */
export function startLaunchManagers(): void {
  // Calls marked with void are not awaited: the order here is that of starting, not of finishing,
  // and a slow answer does not hold up the next check.
  void AppUpgradeManager.checkUpgradeIfNeeded();
  void checkFeedbackReply();
  void getPushConfigFromServer();
  void RTCConfigManager.instance.getRtcConfig();
  void learningValueConfig.fetch();
  VideoUploadManager.checkChallengeDelay();
  ChatDialogManager.instance.listenMessage();
  void WordHeroManager.instance.fetchWordHeroEvents();
}
