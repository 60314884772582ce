/*
 * Decides what to show when the app opens: first the privacy notice, then whatever the clipboard
 * suggests, then perhaps the request for a rating. The clipboard check waits for the notice
 * through privacyCheckCompleter and sorts the text into shared link, redeem code or invitation
 * card. Text that cannot be used yet stays on the clipboard, and for a missing network or a shared
 * link a new check is tied to the next connection.
 */
import { QZToast } from "@/common/component/toast";
import { AppStarManager } from "@/common/manager/app_star_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { isNetworkNotAvailable, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { canShowDialog, showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { phoneStore, type Store } from "@/common/util/learner";
import { LocalSemaphore } from "@/common/util/semaphore";
import { appFlags } from "@/common/util/upper_services";
import { PrivacyDialog, PrivacyUpdateDialog } from "@/main/component/privacy_dialog";
import {
  getShortUrlFromToken,
  gotoTargetPageWithToken,
  isShareToken,
  shortToLongUrl,
} from "@/main/manager/share_token";
import { redeemCodeIn, showRedeemDialog } from "@/mine/manager/redeem_manager";
import { findCourseOf } from "@/mine/util/redeem_http_util";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import {
  isResurrectionCardToken,
  isSelfResurrectionCardToken,
} from "@/word/util/resurrection_card_token";

const shownKey = "app_launch_privacy_dialog";
const updateShownKey = "app_launch_privacy_dialog_v2";
const switchShownKey = "clipboard_detect_switch_shown";

/** What is looked at when the app has been opened, or comes back. */
export class LaunchManager {
  static readonly instance = new LaunchManager();

  /** Pending until the privacy notice has been dealt with; unset afterwards. */
  privacyCheckCompleter: Completer | undefined = new Completer();
  /**
   * One check at a time, so two of them cannot read the same code and both offer its course.
   */
  private readonly clipboardSemaphore = new LocalSemaphore(1);

  private constructor() {}

  async launchDialogCheck(): Promise<void> {
    // The catch stands before the then so that a failed notice still settles the completer;
    // otherwise the clipboard check would wait for ever.
    void this.privacyDialogCheck()
      .catch(() => {})
      .then(() => {
        this.privacyCheckCompleter?.complete();
        this.privacyCheckCompleter = undefined;
      });
    const redeemDialogShown = await this.clipboardDialogCheck();
    void AppStarManager.checkAndShowAppStarDialogIfNeeded(redeemDialogShown);
  }

  /** Answers whether a notice was shown or need not be shown on this phone. */
  private async privacyDialogCheck(): Promise<boolean> {
    const store = await phoneStore();
    const shownBefore = store.getBool(shownKey) ?? false;
    if (await DevicePlugin.instance.isIOS14()) {
      // The switch setting is read after a running fetch has ended, or an older value would
      // decide.
      await SettingManager.instance.fetchCompleter?.promise;
      const isWanted = SettingManager.instance.clipboardDetectEnable;
      if (isWanted && !store.getBool(switchShownKey)) {
        await showNotice(store, { shownBefore, showSwitch: true });
        return true;
      }
    }
    if (store.getBool(updateShownKey)) return false;
    // A first start on Android counts as informed: both flags are set without a notice. If later
    // the update flag alone is missing, shownBefore is true and the update text appears.
    if (!shownBefore && platform.isAndroid) {
      await store.setBool(shownKey, true);
      await store.setBool(updateShownKey, true);
      return true;
    }
    await showNotice(store, { shownBefore, showSwitch: false });
    return true;
  }

  /** Answers true once a redeem dialog that it led to has been closed. */
  async clipboardDialogCheck(): Promise<boolean> {
    await this.privacyCheckCompleter?.promise;
    return this.clipboardSemaphore.run(checkClipboard).catch(() => false);
  }
}

interface NoticeOptions {
  shownBefore: boolean;
  showSwitch: boolean;
}

async function showNotice(store: Store, options: NoticeOptions): Promise<void> {
  const { shownBefore, showSwitch } = options;
  // Leaves before a flag is written, so the notice is due again at the next check.
  if (!canShowDialog()) return;
  const Notice = shownBefore ? PrivacyUpdateDialog : PrivacyDialog;
  await showCommonDialog({
    context: homeKey.context,
    barrierDismissible: false,
    mustBeAnswered: true,
    child: <Notice showClipboardDetectSwitch={showSwitch} />,
  });
  // Written after the dialog has closed, so an app that is ended while it is open shows it again.
  await store.setBool(updateShownKey, true);
  if (showSwitch) void store.setBool(switchShownKey, true);
}

/** Learners copy codes elsewhere and then open the app. */
async function checkClipboard(): Promise<boolean> {
  const { context } = homeKey;
  // A screen of 800 by 400 is turned sideways: the clipboard is not even read and its text waits
  // for a later check.
  if (!context || context.screen.width > context.screen.height) return false;
  const text = await QZClipboard.getData();
  if (!text) return false;

  if (isShareToken(text)) {
    // Text that the app has copied itself must not open the learner's own share.
    if (!(await QZClipboard.isOwn(text))) await openShared(text);
    return false;
  }
  const redeemCode = redeemCodeIn(text);
  // The code has to be the whole text apart from white space around it. Without a code the
  // comparison fails too, as trim() returns a string.
  if (redeemCode === text.trim()) return offerCourseOf(redeemCode);
  if (!isResurrectionCardToken(text)) return false;
  if (await isSelfResurrectionCardToken(text)) {
    // The learner's own card is left alone unless the flag is set; then it is refused with a toast
    // and removed. Somebody else's card is taken off the clipboard below.
    if (appFlags.routedToWordHero) await refuseOwnCard();
    return false;
  }
  await QZClipboard.setData("");
  return false;
}

/** A code whose course cannot be offered stays on the clipboard. */
async function offerCourseOf(redeemCode: string): Promise<boolean> {
  const course = await findCourseOf(redeemCode);
  if (!course && isNetworkNotAvailable()) lookAgainOnceConnected();
  if (!course || !canShowDialog()) return false;
  // Emptied before the dialog opens, so the next check does not offer the same code again.
  await QZClipboard.setData("");
  await showRedeemDialog(course);
  return true;
}

/** The text stays on the clipboard until what it names can be had. */
async function openShared(text: string): Promise<void> {
  // Registered before anything can fail, so being offline, a failed lookup or a course that cannot
  // be loaded all leave a further try behind.
  lookAgainOnceConnected();
  if (isNetworkNotAvailable()) return;
  const shortUrl = getShortUrlFromToken(text);
  const url = shortUrl && (await shortToLongUrl(shortUrl));
  if (url) await gotoTargetPageWithToken(url);
}

let connection: Subscription | undefined;

function lookAgainOnceConnected(): void {
  // Replaces an earlier wait, so several failed checks lead to one new check and not to several.
  connection?.cancel();
  connection = ReachabilityPlugin.instance.whenConnected(() => {
    connection?.cancel();
    // Not awaited, and sent through the public method so that it queues behind a check that is
    // still running.
    void LaunchManager.instance.clipboardDialogCheck();
  });
}

async function refuseOwnCard(): Promise<void> {
  // Reset first, so one visit by that route brings one refusal.
  appFlags.routedToWordHero = false;
  QZToast.showToast("不能使用自己的邀请码哦~", { duration: QZToast.shortShowDuration });
  await QZClipboard.setData("");
}
