/*
 * Decides when the learner is asked to allow notifications, shows the dialog and switches the
 * app's push setting on. How often to ask and in what words is kept in two module variables,
 * filled from the store and then replaced by the service's replies; until then the built-in
 * defaults apply. Each regular asking stores its time and raises a count, and the next decision
 * reads both. The app's push setting and the phone's own permission are separate things, so the
 * learner may be sent to the phone's settings, and the setting is brought into line on return.
 */
import type { DataFrom } from "@/channels/service/route";
import type { PushFrequency, PushGuide } from "@/channels/service/user";
import { PushGuideDialog } from "@/common/component/push_guide_dialog";
import { QZToast } from "@/common/component/toast";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { getTodayActiveTime } from "@/common/util/active_time_counter";
import { onQZEvent } from "@/common/util/applog";
import { timeSince } from "@/common/util/date_text";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { isFirstInstall } from "@/common/util/first_install";
import { askFor, get } from "@/common/util/http_util";
import { phoneStore, type Store } from "@/common/util/learner";
import { appFlags } from "@/common/util/upper_services";
import { asInt, asText, fieldsOf, isMap, parseJson, type Unread } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";
import type { ViewContext } from "@/toolkit/view_context";

const day = 86_400_000;
const frequencyKey = "open_push_privilege";
const dialogKey = "open_msg_push_toast";
const countKey = "dialog_show_times";
const timeKey = "last_show_time";

/**
 * Nothing in these two has been checked field by field, so they are read through `asInt` and
 * `asText`, each with a default behind it.
 */
let frequency: Unread<PushFrequency> = {};
let texts: Unread<PushGuide> = {};

/** Reads how often and in what words the learner is asked, first what was stored. */
export async function getPushConfigFromServer(): Promise<void> {
  const store = await phoneStore();
  frequency = stored(store, frequencyKey);
  texts = stored(store, dialogKey);
  // Neither fetch is awaited: the caller goes on with the stored values, and a fetch that fails
  // leaves them in place.
  void fetchConfig(frequencyKey, (data) => {
    frequency = data;
    void store.setString(frequencyKey, JSON.stringify(data));
  });
  void fetchConfig(dialogKey, (data) => {
    const own = data[platform.isAndroid ? "android" : "ios"];
    // The reply has separate texts for each system. When those for this system are missing, the
    // earlier ones stay in use and in the store.
    if (!isMap<PushGuide>(own)) return;
    texts = own;
    void store.setString(dialogKey, JSON.stringify(own));
  });
}

/**
 * A missing entry is read as an empty object, and text that cannot be parsed gives one too, so
 * damaged storage leads to the defaults and not to an error.
 */
function stored<T extends object>(store: Store, key: string): Partial<Unread<T>> {
  try {
    const json = parseJson(store.getString(key) ?? "{}");
    return fieldsOf<T>(json);
  } catch {
    return {};
  }
}

type PushConfig = DataFrom<"GET /qz_user/v1/config">;

async function fetchConfig(key: string, take: (data: PushConfig) => void): Promise<void> {
  const config = await askFor(
    get,
    "/qz_user/v1/config",
    (_, { data }) => (isMap<PushConfig>(data) ? data : undefined),
    { key },
  );
  // A string here means that the request failed or that its data was no map; `take` then does not
  // run.
  if (typeof config !== "string") take(config);
}

async function isPushOn(): Promise<boolean> {
  await AppSettingManager.instance.getSettings();
  // The field is read only after `getSettings` has ended. Anything but `true`, such as a missing
  // value, counts as off.
  return AppSettingManager.instance.enablePushNotification === true;
}

/** Whether it is time to ask for notifications. Every time takes longer than the one before. */
export async function needShowPushGuideDialog(): Promise<boolean> {
  if (await isPushOn()) return false;
  const leastMinutes = asInt(frequency.min_stay_time) ?? 5;
  // The setting is in minutes and the active time in seconds: the default of 5 asks for 300. A 0
  // from the service is kept, as `??` replaces only missing values.
  if ((await getTodayActiveTime()) < leastMinutes * 60) return false;
  const store = await phoneStore();
  const count = store.getInt(countKey) ?? 0;
  // Four askings by default, five on iOS, where the first installation counts one without showing
  // this dialog.
  const most = (asInt(frequency.max_toast_time) ?? 4) + (platform.isIOS ? 1 : 0);
  if (count >= most) return false;
  // The pause grows with the count: at an interval of 3 it is 3 days after the first asking and 6
  // after the second. With a count of 0 there is no pause at all.
  const pause = (asInt(frequency.interval) ?? 3) * count * day;
  return timeSince(store.getInt(timeKey) ?? 0) >= pause;
}

export async function showPushGuideDialog(
  context: ViewContext,
  { isIOSSystemDialog = false } = {},
): Promise<void> {
  const store = await phoneStore();
  // Time and count are stored before anything is shown, so an asking counts even if the learner
  // closes the dialog or leaves the app.
  await store.setInt(timeKey, Date.now());
  await store.setInt(countKey, (store.getInt(countKey) ?? 0) + 1);
  // For the dialog of iOS itself only the bookkeeping above is done.
  if (isIOSSystemDialog) return;
  const report = reporter("else");
  const allow = async () => {
    report("push_window_click_allow");
    void AppSettingManager.instance.updateSettings({ enablePushNotification: true });
    // The app's setting is switched on in either case, but the success message appears only if the
    // phone allows notifications too. Otherwise its settings are opened.
    if (await DevicePlugin.instance.isNotificationEnabled()) QZToast.showToast("已开启");
    else await DevicePlugin.instance.gotoNotificationSetting();
  };
  report("push_window_show");
  await showCommonDialog({
    context,
    barrierDismissible: false,
    child: (
      <PushGuideDialog
        imageUrl={asText(texts.picture_url)}
        text={asText(texts.guide_title) ?? "开启推送通知"}
        subText={asText(texts.guide_content) ?? "不错过任何重要通知"}
        buttonTitle={asText(texts.button_text) ?? "开启"}
        buttonListener={() => void allow()}
        onClose={() => report("push_window_close")}
      />
    ),
  });
}

const reporter = (source: string) => (event: string) => onQZEvent(event, { extMap: { source } });

export async function showPushGuideFirstInstallIfNeeded(context: ViewContext): Promise<void> {
  if (!(await isFirstInstall())) return;
  // Not awaited, because the id may take any length of time and the guide below must not wait for
  // it.
  void openPushInServerAfterGetDeviceID();
  if (await DevicePlugin.instance.isNotificationEnabled()) return;
  await wait(1500);
  await showPushGuideDialog(context, { isIOSSystemDialog: platform.isIOS });
}

/** For a plan that is to remind the learner. */
export async function showPushGuideDialogWhenSettingPlan(
  context: ViewContext,
  { forceShow = false } = {},
): Promise<void> {
  // This dialog leaves the stored count and time alone, so it does not delay the next regular
  // asking.
  if (await hasPushPermission()) return;
  const report = reporter("learning_plan");
  report("push_window_show");
  await showCommonDialog({
    context,
    barrierDismissible: false,
    forceShow,
    child: (
      <PushGuideDialog
        text="开启通知获取学习提醒"
        subText="每天Mirelo会提醒主人开始学习哟"
        buttonTitle="立即开启"
        buttonListener={() => {
          report("push_window_click_allow");
          // The app's setting is not touched here. `backToAppFromNotificationSetting` switches it
          // on if the learner returns with notifications allowed.
          void DevicePlugin.instance.gotoNotificationSetting();
        }}
        onClose={() => report("push_window_close")}
      />
    ),
  });
}

export async function hasPushPermission(): Promise<boolean> {
  return (await isPushOn()) || DevicePlugin.instance.isNotificationEnabled();
}

/** Who comes back from the phone's settings with notifications allowed gets them. */
export async function backToAppFromNotificationSetting(): Promise<void> {
  if (!appFlags.leaveAppToNotificationSetting) return;
  // Cleared before the first await, so one trip to the settings is handled once, even if the app
  // comes to the front again meanwhile.
  appFlags.leaveAppToNotificationSetting = false;
  if (await isPushOn()) return;
  if (await DevicePlugin.instance.isNotificationEnabled()) {
    void AppSettingManager.instance.updateSettings({ enablePushNotification: true });
  }
}

/** The service can reach the phone only by its id, which may take a while to come. */
async function openPushInServerAfterGetDeviceID(): Promise<void> {
  // Asks again every second, without a limit, until the id is no longer empty.
  while (!(await DevicePlugin.instance.getDeviceInfo()).deviceID) await wait(1000);
  const settings = AppSettingManager.instance;
  // Looked up only after the wait, so that a choice made in the meantime is respected, a refusal
  // included.
  if (!(await settings.hasChosenPush())) {
    void settings.updateSettings({ enablePushNotification: true });
  }
}
