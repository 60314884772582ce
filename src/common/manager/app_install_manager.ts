import { deviceInfoChannel } from "@/channels/device_info";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { Preferences } from "@/toolkit/preferences";

export interface AppInstallInfo {
  /** This is the first run of all. */
  readonly firstInstall: boolean;
  /** This is the first run of a version. */
  readonly versionChanged: boolean;
  /** In milliseconds since the epoch. */
  readonly installTime: number;
  readonly installVersion: string;
  readonly installSystemVersion: string;
}

let record: Promise<AppInstallInfo> | undefined;

/** When and with what the app was installed. It stays the same while the app runs. */
export const AppInstallManager = {
  getAppInstallInfo(): Promise<AppInstallInfo> {
    if (!record) {
      record = readInstallInfo();
      // Who asks again after a failure gets another try.
      record.catch(() => (record = undefined));
    }
    return record;
  },

  get isFirstInstall(): Promise<boolean> {
    return this.getAppInstallInfo().then(({ firstInstall }) => firstInstall);
  },

  get firstInstallTime(): Promise<number> {
    return this.getAppInstallInfo().then(({ installTime }) => installTime);
  },
};

/** Reads and keeps the record, as each start does once. */
export async function readInstallInfo(): Promise<AppInstallInfo> {
  const preferences = await Preferences.instance();
  const version = (await DevicePlugin.instance.getVersionCode()) ?? "";
  const stored = preferences.getInt("install_time");
  const systemVersion = async () => (await deviceInfoChannel.invoke("read"))?.systemVersion ?? "";

  if (stored === undefined) {
    const installTime = Date.now();
    const installSystemVersion = await systemVersion();
    await preferences.setInt("install_time", installTime);
    await preferences.setString("install_version", version);
    await preferences.setString("last_version", version);
    await preferences.setString("install_system_version", installSystemVersion);
    const isNew = { firstInstall: true, versionChanged: true };
    return { ...isNew, installTime, installVersion: version, installSystemVersion };
  }

  const versionChanged = preferences.getString("last_version") !== version;
  if (versionChanged) await preferences.setString("last_version", version);
  return {
    firstInstall: false,
    versionChanged,
    installTime: stored,
    installVersion: preferences.getString("install_version") ?? version,
    installSystemVersion:
      preferences.getString("install_system_version") ?? (await systemVersion()),
  };
}
