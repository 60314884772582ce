import { monitorLaunchDuration } from "@/common/manager/gauntry_monitor_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";

/** Reports how long the learner has waited for the app. */
export async function trackerLaunchDuration(): Promise<void> {
  const now = Date.now();
  const start = Math.trunc((await DevicePlugin.instance.getLaunchStartTime()) ?? 0);
  if (start > 0) monitorLaunchDuration(now - start);
}
