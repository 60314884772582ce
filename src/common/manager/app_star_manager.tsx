/*
 * Asks the learner a question that the service supplies, and opens the store when the answer is
 * praise. Each check reads the question that an earlier check stored, starts a request for a newer
 * one in the background, and shows the stored one if it is due. A fetched question can therefore
 * appear at a later check at the earliest. The question and a shown flag for its version live in
 * the phone's store and so outlast the running app.
 */
import type { DataFrom } from "@/channels/service/route";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { storeReviewUrl } from "@/common/constant/store_pages";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { onQZEvent } from "@/common/util/applog";
import { isSameDay } from "@/common/util/date_text";
import { canShowDialog, showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { askFor, get } from "@/common/util/http_util";
import { phoneStore, type Store } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, parseJson } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

/** What the service wants the learner to be asked. */
interface AppStarInfo {
  text: string;
  version: number;
  /** The question is put on a later day than this one. */
  time: number;
}

type Praise = DataFrom<"GET /qz_course/v1/praise_pop_window_config">;

const tag = "QZAppStar";
const infoKey = "app_star_info";
const praise = "立即好评";
const shownKey = ({ version }: AppStarInfo) => `app_star_info_shown_${version}`;

/** Asks for a good word in the store: once for each question, and never beside a redeem dialog. */
export const AppStarManager = {
  async checkAndShowAppStarDialogIfNeeded(redeemDialogShown: boolean): Promise<void> {
    try {
      await check(redeemDialogShown);
    } finally {
      // Posted also when nothing was shown or the check threw, so a listener is not left waiting.
      // As the check waits for the dialog, this comes after the answer.
      NotificationCenter.instance.postNotificationWithName("appStarDialogFinished");
    }
  },
};

async function check(redeemDialogShown: boolean): Promise<void> {
  const store = await phoneStore();
  const stored = readInfo(storedJson(store.getString(infoKey)));
  // Not awaited, so a slow network does not hold up the dialog. The stored question was read
  // before, so the reply cannot change what this check shows.
  void fetchInfo(store, stored);
  const isDue = stored && !store.getBool(shownKey(stored)) && isLaterDay(stored.time);
  if (!isDue || !canShowDialog()) {
    void Alog.info(tag, "info invalid or shown or too early");
  } else if (redeemDialogShown) {
    void Alog.info(tag, "delayed due to redeem dialog");
  } else {
    await ask(store, stored);
  }
}

async function ask(store: Store, info: AppStarInfo): Promise<void> {
  onQZEvent("comment_show");
  // Set before the dialog opens: a question that is left without an answer, as when the app is
  // closed, is not put again.
  await store.setBool(shownKey(info), true);
  const answer = await showCommonDialog<string>({
    context: homeKey.context,
    barrierDismissible: false,
    child: (
      <CustomizedDialog
        text="给个好评呗~"
        subtext={info.text}
        left="下次再说"
        right={praise}
        showCat
        barrierDismissible={false}
      />
    ),
  });
  onQZEvent(answer === praise ? "comment_nice" : "comment_next");
  if (answer === praise) void openStore();
}

async function openStore(): Promise<void> {
  const launcher = URLLauncherPlugin.instance;
  if (!platform.isIOS) await launcher.openAppMarket();
  else if (await launcher.canOpenURL(storeReviewUrl)) await launcher.openURL(storeReviewUrl);
}

/** What comes now is for a later start. */
async function fetchInfo(store: Store, stored: AppStarInfo | undefined): Promise<void> {
  const fresh = await askFor(get, "/qz_course/v1/praise_pop_window_config", readInfo);
  // A string is the text of a failure. A known version keeps its stored time; otherwise a reply
  // without a time would move the question to the next day at each fetch.
  if (typeof fresh === "string" || fresh.version === stored?.version) return;
  // Flags of replaced questions do not pile up. If version 4 replaces 3 and 3 comes back later, 3
  // is asked again.
  if (stored) store.remove(shownKey(stored));
  await store.setString(infoKey, JSON.stringify(fresh));
}

function storedJson(text: string | undefined): unknown {
  try {
    return text && parseJson(text);
  } catch {
    return undefined;
  }
}

function readInfo(json: unknown): AppStarInfo | undefined {
  if (!isMap<Praise>(json)) return undefined;
  const text = asText(json.text);
  const version = asInt(json.version);
  if (text === undefined || version === undefined) return undefined;
  // Without a time the question counts as having come now, so it waits at least until tomorrow.
  return { text, version, time: asInt(json.time) ?? Date.now() };
}

function isLaterDay(time: number): boolean {
  // Days count, not hours: a question from 23:59 is due at 00:01. The first condition refuses a
  // time in the future, which also lies on another day.
  return Date.now() > time && !isSameDay(time, Date.now());
}
