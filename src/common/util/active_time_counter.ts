import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { SettingManager } from "@/common/manager/setting_manager";
import { get } from "@/common/util/http_util";
import { locationCheck } from "@/common/util/location_check";
import { asText, isMap, type JsonMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";

const secondsKey = "today_Active_time";
const dayKey = "today_date";

// All in seconds. Each function waits for the preferences first, so that they run in the order of
// their calls.
let counted: { day: number; seconds: number } | undefined;
let activeSince: number | undefined;

export async function onAppActive(): Promise<void> {
  void checkLocationValid();
  const preferences = await Preferences.instance();
  const day = new Date().getDate();
  if (!counted) counted = { day, seconds: storedSeconds(preferences) };
  else if (counted.day !== day) counted = { day, seconds: nowSecond() - beforeDawnSecond() };
  activeSince = nowSecond();
}

export async function onAppInactive(): Promise<void> {
  const preferences = await Preferences.instance();
  if (!counted || activeSince === undefined) return;
  countRunningTime();
  activeSince = undefined;
  await preferences.setInt(dayKey, counted.day);
  await preferences.setInt(secondsKey, counted.seconds);
}

/** The seconds that the app has been in the foreground today. */
export async function getTodayActiveTime(): Promise<number> {
  const preferences = await Preferences.instance();
  countRunningTime();
  return counted?.seconds ?? storedSeconds(preferences);
}

function countRunningTime(): void {
  if (!counted || activeSince === undefined) return;
  const now = nowSecond();
  counted.seconds += now - activeSince;
  activeSince = now;
}

function storedSeconds(preferences: Preferences): number {
  const isToday = preferences.getInt(dayKey) === new Date().getDate();
  return (isToday && preferences.getInt(secondsKey)) || 0;
}

const nowSecond = () => Math.floor(Date.now() / 1000);
const beforeDawnSecond = () => Math.floor(new Date().setHours(0, 0, 0, 0) / 1000);

const checkPause = 300_000;

/** Asks the service, every few minutes at most, whether it serves the learner's place. */
export async function checkLocationValid(): Promise<void> {
  const now = Date.now();
  if (now - locationCheck.lastCheck < checkPause) return;
  locationCheck.lastCheck = now;
  const fakeIp = (await Preferences.instance()).getString("fake_ip");
  const headers = { "X-Forwarded-For": fakeIp ?? null };
  const check = ({ code, data }: JsonMap) => {
    if (code === 0 && isMap(data) && data.valid === false) void showExitDialog(data);
  };
  await get("/qz_user/v1/valid_location", check, { headers });
}

async function showExitDialog({ text, buttons }: JsonMap): Promise<void> {
  await SettingManager.instance.fetchCompleter?.promise;
  await wait(1000);
  if (locationCheck.showingExitDialog) return;
  const closed = showCustomizedDialog({
    subtext: asText(text) ?? "维护中，暂时无法使用",
    left: asText(buttons) ?? "知道了",
    barrierDismissible: false,
    forceShow: true,
    mustBeAnswered: true,
  });
  locationCheck.showingExitDialog = true;
  await closed;
  platform.closeApp();
}
