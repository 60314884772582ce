import { AppInstallManager } from "@/common/manager/app_install_manager";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { ConfigManager } from "@/common/manager/config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DeepLinkPlugin } from "@/common/plugin/deep_link_plugin";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { reportPermissionTracker } from "@/common/util/permission_guards";
import { NotchUtils } from "@/course/util/notch_utils";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";

/** Starts what lives as long as the app. Who starts first is fixed; nobody waits for another. */
export function startManagers(): void {
  void AppSettingManager.instance.getSettings({ fetchRemote: true });
  // They follow the account's first sign-in.
  IMManager.instance.listenAccountState();
  FriendManager.instance.listenAccountState();
  ConversationListManager.instance.listenIMAccountState();
  UserAccountManager.instance.initUserAccount();
  void AppInstallManager.getAppInstallInfo();
  void SettingManager.instance.fetchSetting();
  void ConfigManager.instance.fetchConfig();
  reportPermissionTracker();
  void NotchUtils.instance.initNotchDevice();
  void ReachabilityPlugin.instance.listenNetStatusChange();
  DeepLinkPlugin.instance.startListenDeepLinks();
}
