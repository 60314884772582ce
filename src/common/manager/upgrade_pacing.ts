/*
 * Paces the offers of a recommended upgrade by what the phone's store remembers. A version must
 * have fewer than three declines, more than three days must have passed since the install and
 * since the last decline of whichever version, and today must have had no offer yet.
 */
import { AppInstallManager } from "@/common/manager/app_install_manager";
import { isSameDay, timeSince } from "@/common/util/date_text";
import { phoneStore } from "@/common/util/learner";

const quietTime = 3 * 86_400_000;
const mostDeclines = 3;

const checkKey = "last_check_time";
const declineKey = "last_ignore_upgrade_time";
const versionKey = "last_fetched_upgrade_version";
const countKey = (version: string) => `ignore_upgrade_times_${version}`;

/** Whether a recommended version may be offered now; asking may use up today's offer. */
export async function mayOffer(version: string): Promise<boolean> {
  // The version is asked first, because isTimeRight writes down today's offer when it agrees, and
  // a version declined for good must not use that up.
  return (await isVersionOpen(version)) && (await isTimeRight());
}

export async function countDecline(version: string): Promise<void> {
  const store = await phoneStore();
  await store.setInt(countKey(version), (store.getInt(countKey(version)) ?? 0) + 1);
  await store.setInt(declineKey, Date.now());
}

async function isVersionOpen(version: string): Promise<boolean> {
  const store = await phoneStore();
  const known = store.getString(versionKey);
  if (known === version) return (store.getInt(countKey(version)) ?? 0) < mostDeclines;
  await store.setString(versionKey, version);
  await store.setInt(countKey(version), 0);
  // The next version starts at 0 and the count before it goes, so a version that returns later
  // starts afresh as well.
  if (known !== undefined) store.remove(countKey(known));
  return true;
}

async function isTimeRight(): Promise<boolean> {
  const store = await phoneStore();
  if (timeSince(await AppInstallManager.firstInstallTime) <= quietTime) return false;
  if (timeSince(store.getInt(declineKey) ?? 0) <= quietTime) return false;
  const now = Date.now();
  if (isSameDay(store.getInt(checkKey) ?? 0, now)) return false;
  await store.setInt(checkKey, now);
  return true;
}
