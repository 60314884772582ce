import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { hosts } from "@/common/constant/hosts";
import { SettingManager } from "@/common/manager/setting_manager";
import { CalendarPlugin } from "@/common/plugin/calendar_plugin";
import { onQZEvent } from "@/common/util/applog";
import { timeOfDay } from "@/common/util/date_text";
import { dialogCompleter } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import {
  learnerStore,
  OfLearner,
  phoneStore,
  type Store,
  watchLearner,
} from "@/common/util/learner";
import { checkPermissions, executeWithPermissions } from "@/common/util/permission_guards";
import { Alog } from "@/packages/zr_alog/alog";
import type { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";
import { keepPlan } from "@/word/manager/kept_plan";
import { getCalendarDialogText } from "@/word/util/word_plan_http_utils";

const eventKey = "calendar_event";
const rejectedKey = "calendar_rejected";
/** The time of a reminder for which the learner is in the phone's settings. */
const wantedKey = "calendar_wanted";
/** The book whose plan either is for; earlier versions of the app did not note it. */
const bookKey = "calendar_book";

const title = "背单词提醒：Tovin喊主人来背单词啦～";
const description = `${hosts.web}/share/jump?from=word_calendar`;
const length = 5 * 60_000;
const settingsPause = 800;

/** The plan that the phone's calendar reminds of. */
export interface RemindedPlan {
  bookId: number;
  /** The book as analytics name it. */
  book: string;
  dailyCount: number;
  /** "19:00" */
  pushTime: string;
}

const info = (text: string) => void Alog.info("WordListManager", text);
const offers = new OfLearner(() => ({ isUnderWay: false }));

/** A refusal counts until the calendar is open to the app. */
async function isAllowed(): Promise<boolean> {
  const isGranted = await checkPermissions(["calendar"]);
  if (isGranted) (await phoneStore()).remove(rejectedKey);
  return isGranted;
}

/** Moves the learner's reminder to the plan's time, or adds one. */
export async function setPlanReminder(plan: RemindedPlan): Promise<void> {
  const times = timesOf(plan.pushTime);
  if (!times) return;
  const store = await learnerStore();
  const eventId = store.getString(eventKey);
  if (eventId === undefined) {
    await addReminder(store, plan, { isOffered: false });
  } else if (!(await isAllowed())) {
    void Alog.error("WordListManager", "check event found permission deny!!");
  } else if (await CalendarPlugin.instance.isEventExists(eventId)) {
    info(`update calendar event to ${plan.pushTime}`);
    void store.setInt(bookKey, plan.bookId);
    void CalendarPlugin.instance.updateCalendarEvent(eventId, ...times);
  }
}

/** The learner wants no reminder of this book's plan any more. */
export async function removePlanReminder(bookId: number): Promise<void> {
  const store = await learnerStore();
  if ((store.getInt(bookKey) ?? bookId) !== bookId) return;
  store.remove(wantedKey);
  const eventId = store.getString(eventKey);
  if (eventId === undefined || !(await isAllowed())) return;
  if (await CalendarPlugin.instance.removeCalendarEvent(eventId)) store.remove(eventKey);
}

/** Adds the reminder of a learner who never came back from the phone's settings. */
export async function addWantedReminder(): Promise<void> {
  const store = await learnerStore();
  const pushTime = store.getString(wantedKey);
  if (pushTime === undefined || !(await isAllowed())) return;
  store.remove(wantedKey);
  await addEvent(store, { pushTime, bookId: store.getInt(bookKey) });
}

/** Offers a reminder for a plan that has none. One that the learner has deleted stays away. */
export async function offerPlanReminder(plan: RemindedPlan): Promise<void> {
  const { value: offer } = offers;
  const store = await learnerStore();
  if (offer.isUnderWay || store.containsKey(eventKey) || !timesOf(plan.pushTime)) return;
  offer.isUnderWay = true;
  try {
    if ((await isAllowed()) || (await offerAtStart(plan))) {
      await addReminder(store, plan, { isOffered: true });
    }
  } finally {
    offer.isUnderWay = false;
  }
}

async function offerAtStart({ book }: RemindedPlan): Promise<boolean> {
  const isHere = watchLearner();
  const text = await getCalendarDialogText();
  if (!text) {
    info("getCalendarDialogText empty text.");
    return false;
  }
  while (dialogCompleter) await dialogCompleter.promise;
  if (homeKey.context) await becomesTrue(homeKey.context.front);
  return isHere() && askLearner(book, text);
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
async function addReminder(
  store: Store,
  plan: RemindedPlan,
  { isOffered }: { isOffered: boolean },
): Promise<void> {
  const phone = await phoneStore();
  if ((await isAllowed()) || !phone.getBool(rejectedKey)) {
    await executeWithPermissions({
      permissions: ["calendar"],
      showDenyPermissionDialog: false,
      executeCallback: () => {},
      onRefuse: () => {
        void phone.setBool(rejectedKey, true);
        info("permission deny after click.");
      },
    });
    if (await isAllowed()) await addEvent(store, plan);
    return;
  }
  const text = SettingManager.instance.calendarText ?? "每天进步一丢丢，将背单词提醒添加到日历";
  if (!isOffered && !(await askLearner(plan.book, text))) return;
  if (!(await platform.openSettings())) return;
  // There the system may end the app when the permission changes.
  void store.setString(wantedKey, plan.pushTime);
  void store.setInt(bookKey, plan.bookId);
  if (platform.isIOS && !isOffered) keepPlan(store, plan);
  await wait(settingsPause);
  await becomesTrue(platform.isInForeground);
  await wait(settingsPause);
  store.remove(wantedKey);
  if (!(await isAllowed())) return;
  info("add calendar return from setting with permission.");
  await addEvent(store, plan);
}

async function addEvent(
  store: Store,
  { pushTime, bookId }: { pushTime: string; bookId: number | undefined },
): Promise<void> {
  const times = timesOf(pushTime);
  // The plan may have been saved with a reminder while one was being offered.
  if (!times || store.containsKey(eventKey)) return;
  const id = await CalendarPlugin.instance.addCalendarEvent(title, description, ...times);
  if (!id?.trim()) return;
  void store.setString(eventKey, id);
  if (bookId !== undefined) void store.setInt(bookKey, bookId);
}

/** The next time that it is "19:00", for five minutes; nothing for a text that is no time. */
function timesOf(text: string): [start: number, end: number] | undefined {
  const time = timeOfDay(text);
  if (time === undefined) return undefined;
  const [hour = 0, minute] = time.split(":").map(Number);
  const start = new Date();
  start.setHours(hour, minute, 0, 0);
  if (start.getTime() <= Date.now()) start.setDate(start.getDate() + 1);
  return [start.getTime(), start.getTime() + length];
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
