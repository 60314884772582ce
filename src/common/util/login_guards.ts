/*
 * Decides whether a learner may enter a feature, and shows what stands in the way. The login check
 * awaits the pages it opens and reports how far the learner came. The blocking checks answer at
 * once with true for "keep out" and leave their dialog open behind them, so a caller need only
 * stop.
 */
import { showGeneralDialog } from "@/common/component/common_dialog";
import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { canChatIfUnlogin } from "@/common/util/chat_http_util";
import {
  checkNeedSupplement,
  openLoginPage,
  openProfileSupplementPage,
} from "@/common/util/upper_services";

interface LoginAndSupplementResult {
  /** The learner is signed in, or may go on without. */
  loginPassed: boolean;
  /**
   * False as well when the sign-in failed and the profile was not looked at; true without a look
   * when the service lets somebody chat who is not signed in.
   */
  profilePassed: boolean;
  /** Whether the learner was sent to another page on the way. */
  pageShown: boolean;
}

/** Has the learner sign in and complete the profile where the feature needs it. */
export async function checkLoginAndProfile(options: {
  enterFrom: string;
  fromVideoChat?: boolean;
}): Promise<LoginAndSupplementResult> {
  const { enterFrom, fromVideoChat = false } = options;
  const supplement = { enterFrom, fromVideoChat, fromLogin: false };
  // A function and not a value, because the answer has to be fetched anew after the learner has
  // been on the supplement page.
  const isComplete = async () => !(await checkNeedSupplement(supplement));

  if (!UserAccountManager.instance.isLogin) {
    if (fromVideoChat && (await canChatIfUnlogin())) {
      return { loginPassed: true, profilePassed: true, pageShown: false };
    }
    // Only true counts as signed in; a page that closes with null or false ends the check here.
    if ((await openLoginPage({ enterFrom, fromVideoChat })) !== true) {
      return { loginPassed: false, profilePassed: false, pageShown: true };
    }
    // An incomplete profile is only reported after a sign-in; the supplement page is not opened on
    // this path.
    return { loginPassed: true, profilePassed: await isComplete(), pageShown: true };
  }

  if (await isComplete()) return { loginPassed: true, profilePassed: true, pageShown: false };
  await openProfileSupplementPage(supplement);
  return { loginPassed: true, profilePassed: await isComplete(), pageShown: true };
}

export function checkAccountIsBlocked(): boolean {
  const { user } = UserAccountManager.instance;
  if (!user?.accountBlocked) return false;
  showAccountBlockedDialog({ description: user.blockedFeatures?.all });
  return true;
}

/**
 * Stops at the first reason, so that no two dialogs open at once: the whole account, then the age,
 * then the video chat alone. `checkMinor: false` skips only the age.
 */
export function checkVideoChatIsBlocked({ checkMinor = true } = {}): boolean {
  if (checkAccountIsBlocked()) return true;
  if (checkMinor && checkUserIsMinorWithDialog()) return true;
  const { user } = UserAccountManager.instance;
  if (!user?.videoChatFeatureBlocked) return false;
  showVideoChatBlockedDialog({ description: user.blockedFeatures?.video_chat });
  return true;
}

function showAccountBlockedDialog({ description }: { description?: string }): void {
  void showGeneralDialog({ title: "账号违规提醒", description, buttonsText: ["知道了"] });
}

function showVideoChatBlockedDialog({ description }: { description?: string }): void {
  void showGeneralDialog({ title: "暂时无法使用此功能", description, buttonsText: ["知道了"] });
}

export function checkUserIsMinorWithoutDialog(): boolean {
  return UserAccountManager.instance.isCurUserUnderage;
}

/**
 * Has a side effect besides its answer; `checkUserIsMinorWithoutDialog` is for a caller that only
 * wants to know.
 */
export function checkUserIsMinorWithDialog(): boolean {
  if (!checkUserIsMinorWithoutDialog()) return false;
  void showCustomizedDialog({
    text: "提示",
    subtext: "未成年人不开放此功能",
    left: "了解了",
    modal: true,
  });
  return true;
}
