import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { hosts } from "@/common/constant/hosts";
import { SettingManager } from "@/common/manager/setting_manager";
import { CalendarPlugin } from "@/common/plugin/calendar_plugin";
import { onQZEvent } from "@/common/util/applog";
import { homeKey } from "@/common/util/home_key";
import { checkPermissions, executeWithPermissions } from "@/common/util/permission_guards";
import { dialogCompleter } from "@/common/util/ui_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { getCalendarDialogText } from "@/word/util/word_plan_http_utils";

const eventKey = "calendar_event";
const rejectedKey = "calendar_rejected";
const checkKey = "calendar_check";
/** A plan that waits for the learner to come back from the phone's settings. */
export const keptPlanKey = "cache_plan";

const title = "背单词提醒：Tovin喊主人来背单词啦～";
const description = `${hosts.web}/share/jump?from=word_calendar`;
const length = 5 * 60_000;
const settingsPause = 800;

/** The plan that the phone's calendar reminds of. */
export interface RemindedPlan {
  pkgId: number;
  /** The book as analytics name it. */
  book: string;
  dailyCount: number;
  /** "19:00" */
  pushTime: string;
}

const info = (text: string) => void Alog.info("WordListManager", text);
const isAllowed = () => checkPermissions(["calendar"]);

let isOffering = false;

/** Moves the reminder to the plan's time, or adds one. */
export async function setPlanReminder(plan: RemindedPlan): Promise<void> {
  const times = timesOf(plan.pushTime);
  if (!times) return;
  const eventId = await storedEvent();
  if (eventId === undefined) {
    await addReminder(plan, { isOffered: false });
  } else if (await isThere(eventId)) {
    info(`update calendar event to ${plan.pushTime}`);
    void CalendarPlugin.instance.updateCalendarEvent(eventId, ...times);
  }
}

async function isThere(eventId: string): Promise<boolean> {
  if (await isAllowed()) return CalendarPlugin.instance.isEventExists(eventId);
  void Alog.error("WordListManager", "check event found permission deny!!");
  return false;
}

/** Offers a reminder for a plan that has none. */
export async function offerPlanReminder(plan: RemindedPlan): Promise<void> {
  if (isOffering) return;
  isOffering = true;
  try {
    const eventId = await storedEvent();
    if (eventId !== undefined) {
      // It stays away.
      const isDeleted = !(await isThere(eventId)) && (await isAllowed());
      if (isDeleted) info("event deleted by user,set push");
      return;
    }
    if (!timesOf(plan.pushTime)) return;
    const preferences = await Preferences.instance();
    const isGranted = await isAllowed();
    if (platform.isIOS && isGranted && preferences.getBool(checkKey)) {
      void preferences.setBool(checkKey, false);
      info("add calendar for ios.");
      await addEvent(plan);
      return;
    }
    if (!isGranted && !(await offerAtStart(plan))) return;
    await addReminder(plan, { isOffered: true });
  } finally {
    isOffering = false;
  }
}

async function offerAtStart({ book }: RemindedPlan): Promise<boolean> {
  const text = await getCalendarDialogText();
  if (!text) {
    info("getCalendarDialogText empty text.");
    return false;
  }
  while (dialogCompleter) await dialogCompleter.promise;
  if (homeKey.context) await becomesTrue(homeKey.context.front);
  return askLearner(book, text);
}

async function askLearner(book: string, text: string): Promise<boolean> {
  onQZEvent("add_calendar_show", { extMap: { book } });
  const answer = await showCustomizedDialog({
    subtext: text,
    singleButtonText: "添加到日历",
    barrierDismissible: false,
    showClose: true,
  });
  if (!answer) info("calendar dialog deny");
  onQZEvent(answer ? "add_calendar_click" : "add_calendar_close", { extMap: { book } });
  return !!answer;
}

/** `isOffered`: the learner has just agreed. */
async function addReminder(plan: RemindedPlan, { isOffered }: { isOffered: boolean }) {
  const preferences = await Preferences.instance();
  if (!preferences.getBool(rejectedKey)) {
    await executeWithPermissions({
      permissions: ["calendar"],
      showDenyPermissionDialog: false,
      executeCallback: () => {},
      onRefuse: () => {
        void preferences.setBool(rejectedKey, true);
        info("permission deny after click.");
      },
    });
    if (await isAllowed()) await addEvent(plan);
    return;
  }
  const text = SettingManager.instance.calendarText ?? "每天进步一丢丢，将背单词提醒添加到日历";
  if (!isOffered && !(await askLearner(plan.book, text))) return;
  if (!(await platform.openSettings())) return;
  // There the system may end the app when the permission changes.
  if (platform.isIOS) {
    void preferences.setBool(checkKey, true);
    const { pkgId, dailyCount, pushTime } = plan;
    const kept = JSON.stringify({ pkgId, dailyCount, pushTime });
    if (!isOffered) void preferences.setString(keptPlanKey, kept);
  }
  await wait(settingsPause);
  await becomesTrue(platform.isInForeground);
  await wait(settingsPause);
  if (platform.isIOS) void preferences.setBool(checkKey, false);
  if (!(await isAllowed())) return;
  info("add calendar return from setting with permission.");
  await addEvent(plan);
}

async function addEvent({ pushTime }: RemindedPlan): Promise<void> {
  const times = timesOf(pushTime);
  // The plan may have been saved with a reminder while one was being offered.
  if ((await storedEvent()) !== undefined) return;
  const id =
    times && (await CalendarPlugin.instance.addCalendarEvent(title, description, ...times));
  if (id?.trim()) void (await Preferences.instance()).setString(eventKey, id);
}

async function storedEvent(): Promise<string | undefined> {
  const preferences = await Preferences.instance();
  if (await isAllowed()) void preferences.setBool(rejectedKey, false);
  return preferences.getString(eventKey);
}

/** Today at "19:00", for five minutes; nothing for a text that is no time. */
function timesOf(text: string): [start: number, end: number] | undefined {
  const [, hour, minute] = /^(\d+):(\d+)/.exec(text.trim()) ?? [];
  if (minute === undefined) return undefined;
  const start = new Date().setHours(Number(hour), Number(minute), 0, 0);
  return [start, start + length];
}

function becomesTrue(live: Readonly<Live<boolean>>): Promise<void> {
  return new Promise((resolve) => {
    if (live.value) {
      resolve();
      return;
    }
    const stop = live.listen((value) => {
      if (!value) return;
      stop();
      resolve();
    });
  });
}
