import { MessageType } from "@/channels/service/messages";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { WebPlugin } from "@/common/plugin/web_plugin";
import { onQZEvent } from "@/common/util/applog";
import { allAnswered } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { openPage, openPageAfterLogin } from "@/common/util/push_page_route";
import type { LinkSource } from "@/common/util/upper_services";
import { gotoClassOrChallengePageIfNeeded, gotoCourseDetailPage } from "@/course/util/tools";
import { TargetUser } from "@/im/model/call_records_match";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { imServices } from "@/im/util/im_services";
import { openIMChatPageByConversationId } from "@/im/util/open_chat";
import { closeFeedbackReplayDialogIfNeeded } from "@/main/feedback_reply_dialog";
import { getVideoAndPlay } from "@/main/manager/daily_word_manager";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { asInt } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { WordHeroManager } from "@/word/manager/word_hero_manager";

const scheme = "plorbkit1555://";

type Params = Record<string, string>;
type Action = (params: Params, enterFrom: string) => unknown;

const debug = (text: string) => void Alog.debug("push_route", text);

const toTab =
  (index: number): Action =>
  () =>
    homeKey.state?.changeSelectedIndexByPush(index);

const openLesson: Action = ({ lessonId }, enterFrom) =>
  lessonId && gotoClassOrChallengePageIfNeeded(lessonId, enterFrom);

function openWallet(viewType: BalanceViewType): Action {
  return (_, enterFrom) => openPage(pages.BalancePage({ viewType, enterFrom }));
}

function openBills(viewType: BalanceViewType): Action {
  return () => openPage(pages.BalanceDetailPage({ viewType }));
}

/** The pages that the service names in its messages, in the service's spelling. */
const actions: Record<string, Action> = {
  HomePage: toTab(0),
  VideoListPage: async ({ gid }) => {
    await homeKey.state?.changeSelectedIndexByPush(1);
    await getVideoAndPlay(gid);
  },
  SpokenEnglishPage: toTab(2),
  IMTabPage: toTab(3),
  MyTabPage: toTab(4),
  EnhanceClassWidget: openLesson,
  DuetChallengePage: ({ lessonId }, enterFrom) =>
    lessonId && gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, { directly: "challenge" }),
  CourseDetailPage: ({ courseId }) => courseId && gotoCourseDetailPage(courseId),
  AllLessonsContentPage: ({ courseId }, enterFrom) =>
    courseId && openPage(pages.AllLessonsContentPage({ courseID: courseId, enterFrom })),
  PurchasedCoursePage: (_, enterFrom) =>
    openPageAfterLogin(pages.PurchasedCoursePage({}), enterFrom),
  BalancePage: openWallet(BalanceViewType.balance),
  BalancePage2: openWallet(BalanceViewType.scholarship),
  BalanceDetailPage: openBills(BalanceViewType.balance),
  BalanceDetailPage2: openBills(BalanceViewType.scholarship),
  WriteFeedbackPage: () => openPage(pages.WriteFeedbackPage({})),
  FeedbackHistoryPage: () => {
    closeFeedbackReplayDialogIfNeeded();
    return openPage(pages.FeedbackHistoryPage({}));
  },
  RedeemPage: (_, enterFrom) => openPageAfterLogin(pages.RedeemPage({ enterFrom }), enterFrom),
  RedeemRecordPage: (_, enterFrom) => openPageAfterLogin(pages.RedeemRecordPage({}), enterFrom),
  CreditInfoPage: (_, enterFrom) =>
    openPageAfterLogin(pages.CreditInfoPage({ enterFrom }), enterFrom),
  WithdrawPage: (_, enterFrom) => openPageAfterLogin(pages.WithdrawPage({}), enterFrom),
  SettingsPage: () => openPage(pages.SettingsPage({})),
  AboutAppPage: () => openPage(pages.AboutAppPage({})),
  ProfilePage: (_, enterFrom) =>
    checkAccountIsBlocked() || openPageAfterLogin(pages.ProfilePage({ enterFrom }), enterFrom),
  VideoChat: acceptInvitation,
  VideoChatPage: ({ autoMatch, topicId }) =>
    openVideoChatPage({
      enterFrom: "notification",
      autoMatch: autoMatch === "true",
      tid: topicId,
    }),
  IMChatPage: openChat,
  WebViewPage: openWebPage,
  WordHeroPage: lookForHeroEvents,
  showEnglishLevelCards: async (_, enterFrom) => {
    const cards = await import("@/chat/component/topic/english_level_cards");
    return cards.showEnglishLevelCards({ enterFrom });
  },
};

/** Opens the page that a link of the service's messages names. Other links are left alone. */
export async function openPageByUrl(
  openUrl: string | null | undefined,
  { enterFrom, isFromService = true }: LinkSource,
): Promise<void> {
  debug(openUrl ?? "");
  if (!openUrl?.startsWith(scheme)) return;
  void platform.setOrientation("portraitUp");
  const [pageName = "", ...rest] = openUrl.slice(scheme.length).split("?");
  debug(`pageName:${pageName}`);
  const params = readParams(rest.join("?"));
  debug(`params:${textOf(params)}`);
  if (!isFromService && !mayComeFromAnybody(pageName, params)) return debug("not from the service");
  if (enterFrom === "notification") appLogPushClick(pageName, params);
  await UserAccountManager.instance.loginStatusReady.promise;
  // Some links open more than the app's own pages.
  await allAnswered();
  if (Object.hasOwn(actions, pageName)) void actions[pageName]?.(params, enterFrom);
}

/** A stranger could lead the learner into a call or chat of his, or to a page that he has made. */
function mayComeFromAnybody(pageName: string, { url = "" }: Params): boolean {
  if (pageName === "WebViewPage") return decode(url).startsWith(`${hosts.web}/`);
  return !["VideoChat", "VideoChatPage", "IMChatPage"].includes(pageName);
}

function readParams(query: string): Params {
  const params: Params = {};
  for (const pair of query.split("&")) {
    const [key = "", value] = pair.split("=");
    if (value !== undefined) params[key.trim()] = value.trim();
  }
  return params;
}

function appLogPushClick(pageName: string, { gid, eventId = "" }: Params): void {
  if (pageName === "VideoListPage") {
    const type = gid === undefined ? "learning_plan" : "daily_word";
    onQZEvent("click_push", { extMap: { type } });
  }
  if (pageName === "WordHeroPage") {
    onQZEvent("click_push", { extMap: { type: "vocab_hero", round: eventId } });
  }
}

function acceptInvitation(params: Params, enterFrom: string): unknown {
  const { inviterId, roomId, scene = "3", topicId, msgId, fromApp } = params;
  IMEventUtils.onClickPushEvent({ msgType: "video_chat", fromApp: fromApp === "yes" });
  const targetUser = new TargetUser();
  targetUser.parseTargetUserId(inviterId);
  const invitation = { roomId, scene: asInt(scene), topicId, msgId };
  return imServices.acceptVideoChatInvite({ enterFrom, targetUser, ...invitation });
}

function openChat({ conversationId, msgType, fromApp }: Params, enterFrom: string): unknown {
  const kind = msgType === String(MessageType.mutualLike) ? "match" : "text";
  IMEventUtils.onClickPushEvent({ msgType: kind, fromApp: fromApp === "yes" });
  return openIMChatPageByConversationId(conversationId, enterFrom);
}

/** Messages come from outside: only web pages are opened, not whatever else an address can be. */
function openWebPage({ url: address = "", title = "" }: Params): unknown {
  const url = decode(address);
  if (!url) return void Alog.error("BalancePageTag", "Open WebView Error: nil url");
  if (!/^https?:\/\//i.test(url)) return debug("no web address");
  return platform.isIOS
    ? openPage(pages.WebViewPage({ url, title }))
    : WebPlugin.instance.openWebView({ url, title });
}

/** The learner finds the live quiz in her wallet. */
async function lookForHeroEvents(): Promise<void> {
  const manager = WordHeroManager.instance;
  const failure = await manager.refreshSchedule();
  if (!manager.hasEvents) QZToast.showToast(failure ?? "vuva活动已下线");
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
