import { AppInstallManager } from "@/common/manager/app_install_manager";
import { isSameDay } from "@/common/util/date_text";
import { Preferences } from "@/toolkit/preferences";

const day = 86_400_000;
const quietTime = 3 * day;
const mostDeclines = 3;

const checkKey = "last_check_time";
const declineKey = "last_ignore_upgrade_time";
const versionKey = "last_fetched_upgrade_version";
const countKey = (version: string) => `ignore_upgrade_times_${version}`;

/** Whether a recommended version may be offered now; asking may use up today's offer. */
export async function mayOffer(version: string): Promise<boolean> {
  return (await isVersionOpen(version)) && (await isTimeRight());
}

export async function countDecline(version: string): Promise<void> {
  const preferences = await Preferences.instance();
  await preferences.setInt(countKey(version), (preferences.getInt(countKey(version)) ?? 0) + 1);
  await preferences.setInt(declineKey, Date.now());
}

async function isVersionOpen(version: string): Promise<boolean> {
  const preferences = await Preferences.instance();
  const known = preferences.getString(versionKey);
  if (known === version) return (preferences.getInt(countKey(version)) ?? 0) < mostDeclines;
  await preferences.setString(versionKey, version);
  await preferences.setInt(countKey(version), 0);
  if (known !== undefined) preferences.remove(countKey(known));
  return true;
}

async function isTimeRight(): Promise<boolean> {
  const preferences = await Preferences.instance();
  const now = Date.now();
  if (now - (await AppInstallManager.firstInstallTime) <= quietTime) return false;
  if (now - (preferences.getInt(declineKey) ?? 0) <= quietTime) return false;
  const last = preferences.getInt(checkKey);
  if (last !== undefined && isSameDay(last, now) && now - last < day) return false;
  await preferences.setInt(checkKey, now);
  return true;
}
