import { deviceInfoChannel } from "@/channels/device_info";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { phoneStore } from "@/common/util/learner";

export interface AppInstallInfo {
  /** This is the first run of all. */
  readonly firstInstall: boolean;
  /** This is the first run of a version. */
  readonly versionChanged: boolean;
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
  const store = await phoneStore();
  const version = (await DevicePlugin.instance.getVersionCode()) ?? "";
  const stored = store.getInt("install_time");
  const systemVersion = async () => (await deviceInfoChannel.invoke("read"))?.systemVersion ?? "";

  if (stored === undefined) {
    const installTime = Date.now();
    const installSystemVersion = await systemVersion();
    await store.setInt("install_time", installTime);
    await store.setString("install_version", version);
    await store.setString("last_version", version);
    await store.setString("install_system_version", installSystemVersion);
    const isNew = { firstInstall: true, versionChanged: true };
    return { ...isNew, installTime, installVersion: version, installSystemVersion };
  }

  const versionChanged = store.getString("last_version") !== version;
  if (versionChanged) await store.setString("last_version", version);
  return {
    firstInstall: false,
    versionChanged,
    installTime: stored,
    installVersion: store.getString("install_version") ?? version,
    installSystemVersion: store.getString("install_system_version") ?? (await systemVersion()),
  };
}
