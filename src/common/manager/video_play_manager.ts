import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import type { Subscription } from "@/toolkit/stream";

/** How videos are to be played on the connection that the phone has. */
export class VideoPlayManager {
  static readonly instance = new VideoPlayManager();

  /** The learner has chosen to go on without Wi-Fi. */
  mobilePlayConfirmed = false;
  networkStatus = NetworkStatus.reachableViaWiFi;
  private changes: Subscription | undefined;

  private constructor() {}

  async videoResolution(options: { status?: NetworkStatus } = {}): Promise<number> {
    const status =
      options.status ?? (await ReachabilityPlugin.instance.currentReachabilityStatus());
    const isWifi = status === NetworkStatus.reachableViaWiFi;
    return SettingManager.instance.getVideoResolution({ isWifi });
  }

  /** Whether videos start by themselves. */
  async autoPlayVideo(): Promise<boolean> {
    if (this.mobilePlayConfirmed) return true;
    const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
    if (status !== NetworkStatus.reachableViaWWAN) return true;
    await AppSettingManager.instance.getSettings();
    return AppSettingManager.instance.autoPlayViaWWAN ?? false;
  }

  /** The last caller is the one that is told. */
  detectNetworkChanged(callback?: (status: NetworkStatus) => void): void {
    this.cancelNetworkDetection();
    this.changes = ReachabilityPlugin.instance.onReachabilityChanged.listen((status) => {
      this.networkStatus = status;
      callback?.(status);
    });
  }

  cancelNetworkDetection(): void {
    this.changes?.cancel();
    this.changes = undefined;
  }
}
