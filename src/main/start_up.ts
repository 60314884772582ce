import { AppInstallManager } from "@/common/manager/app_install_manager";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { ConfigManager } from "@/common/manager/config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DeepLinkPlugin } from "@/common/plugin/deep_link_plugin";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { reportPermissionTracker } from "@/common/util/permission_guards";

/** Starts what lives as long as the app. Who starts first is fixed; nobody waits for another. */
export function startManagers(): void {
  void AppSettingManager.instance.getSettings({ fetchRemote: true });
  UserAccountManager.instance.initUserAccount();
  void AppInstallManager.getAppInstallInfo();
  void SettingManager.instance.fetchSetting();
  void ConfigManager.instance.fetchConfig();
  reportPermissionTracker();
  void ReachabilityPlugin.instance.listenNetStatusChange();
  DeepLinkPlugin.instance.startListenDeepLinks();
}
