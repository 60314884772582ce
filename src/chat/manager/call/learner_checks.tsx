import { GenderSelectDialog } from "@/chat/component/gender_select_dialog";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender } from "@/common/model/user";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { learnerStore, watchLearner } from "@/common/util/learner";
import { checkLoginAndProfile } from "@/common/util/login_guards";

// What must be settled before the learner talks to people.

/** Has her sign in and complete her profile. */
export async function checkLearner(
  enterFrom = "video_chat",
): Promise<{ isPassed: boolean; pageShown: boolean }> {
  const options = { enterFrom, fromVideoChat: true };
  const { loginPassed, profilePassed, pageShown } = await checkLoginAndProfile(options);
  const isPassed = loginPassed && profilePassed;
  if (!isPassed) QZToast.showToast(loginPassed ? "请完善资料" : "请先登录");
  return { isPassed, pageShown };
}

/** Whoever has talked to people before has to say her gender. */
export async function checkGender(): Promise<boolean> {
  const account = UserAccountManager.instance;
  const hasChatted = (await learnerStore()).getBool("has_video_chat");
  if (!hasChatted || !account.isLogin || account.user?.gender) return true;
  const child = <GenderSelectDialog />;
  const answer = await showCommonDialog<[Gender, Gender]>({ context: homeKey.context, child });
  if (!answer) return false;
  const [gender, preferGender] = answer;
  const isHere = watchLearner();
  const hideHud = QZToast.showProgressHud("更新用户信息");
  const saved = await account.updateUserProfile({ gender, preferGender, forChange: false });
  hideHud();
  if (!isHere()) return false;
  const isSaved = typeof saved !== "string";
  QZToast.showToast(isSaved ? "更新成功" : saved);
  return isSaved;
}
