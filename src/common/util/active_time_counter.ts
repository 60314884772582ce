/*
 * Counts the seconds that the app is in the foreground today and asks the service whether it is
 * open to the learner, closing the app after a notice if it is not. onAppActive opens a span,
 * getTodayActiveTime adds what has passed of it to the total, and onAppInactive adds the rest,
 * closes the span and stores day and total. The total in memory outranks the stored one once the
 * app has been active.
 */
import type { DataFrom } from "@/channels/service/route";
import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { SettingManager } from "@/common/manager/setting_manager";
import { timeSince } from "@/common/util/date_text";
import { askFor, get } from "@/common/util/http_util";
import { phoneStore, type Store } from "@/common/util/learner";
import { locationCheck } from "@/common/util/location_check";
import { asText } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";

const secondsKey = "today_Active_time";
const dayKey = "today_date";

// All in seconds. Each function waits for the store first, so that they run in the order of
// their calls.
let counted: { day: number; seconds: number } | undefined;
let activeSince: number | undefined;

export async function onAppActive(): Promise<void> {
  // Not awaited, so a slow request does not delay the start of counting.
  void checkLocationValid();
  const store = await phoneStore();
  const day = new Date().getDate();
  // The first activation of a run continues from the store. A later one on another day starts from
  // the seconds since midnight, so 28,800 at eight o'clock.
  if (!counted) counted = { day, seconds: storedSeconds(store) };
  else if (counted.day !== day) counted = { day, seconds: secondsSinceMidnight() };
  activeSince = nowSecond();
}

export async function onAppInactive(): Promise<void> {
  const store = await phoneStore();
  // Without an open span there is nothing to add or store, so a repeated call is harmless.
  if (!counted || activeSince === undefined) return;
  countRunningTime();
  // Left set, it would let the next reading count the time in the background.
  activeSince = undefined;
  await store.setInt(dayKey, counted.day);
  await store.setInt(secondsKey, counted.seconds);
}

/** The seconds that the app has been in the foreground today. */
export async function getTodayActiveTime(): Promise<number> {
  const store = await phoneStore();
  countRunningTime();
  // Before the first activation of a run only the store knows a total.
  return counted?.seconds ?? storedSeconds(store);
}

/**
 * Adds the open span to the total and starts it anew at the same moment, so that no second counts
 * twice however often somebody asks.
 */
function countRunningTime(): void {
  if (!counted || activeSince === undefined) return;
  const now = nowSecond();
  counted.seconds += now - activeSince;
  activeSince = now;
}

function storedSeconds(store: Store): number {
  const isToday = store.getInt(dayKey) === new Date().getDate();
  // Another day or a missing entry gives 0.
  return (isToday && store.getInt(secondsKey)) || 0;
}

/** By a clock that the learner cannot set. */
const nowSecond = () => Math.floor(performance.now() / 1000);
const secondsSinceMidnight = () =>
  Math.floor((Date.now() - new Date().setHours(0, 0, 0, 0)) / 1000);

const checkPause = 300_000;
let lastCheck = 0;

/** Asks the service, every few minutes at most, whether it serves the learner's place. */
export async function checkLocationValid(): Promise<void> {
  if (timeSince(lastCheck) < checkPause) return;
  // Set before the first await, so a second call meanwhile stops above, and a failed request is
  // not repeated before the pause is over.
  lastCheck = Date.now();
  const headers = { "X-Forwarded-For": (await phoneStore()).getString("fake_ip") ?? null };
  const path = "/qz_user/v1/valid_location";
  const place = await askFor(get, path, (data) => data, undefined, { headers });
  // A string in place of the data, or a reply without `valid`, leaves the app open; only an
  // explicit false closes it.
  if (typeof place !== "string" && place.valid === false) void showExitDialog(place);
}

async function showExitDialog({
  text,
  buttons,
}: DataFrom<"GET /qz_user/v1/valid_location">): Promise<void> {
  await SettingManager.instance.fetchCompleter?.promise;
  await wait(1000);
  // Looked at after both waits, with no await before the flag is set below, so of several callers
  // that waited only one opens the notice.
  if (locationCheck.showingExitDialog) return;
  const closed = showCustomizedDialog({
    subtext: asText(text) ?? "维护中，暂时无法使用",
    left: asText(buttons) ?? "知道了",
    barrierDismissible: false,
    forceShow: true,
    mustBeAnswered: true,
  });
  locationCheck.showingExitDialog = true;
  // The app closes only after the notice has been answered.
  await closed;
  platform.closeApp();
}
