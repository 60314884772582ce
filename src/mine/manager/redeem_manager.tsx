import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { openPageAfterLogin } from "@/common/util/push_page_route";
import { showTokenDialog } from "@/mine/component/token_dialog";
import { masked, type RedeemableCourse } from "@/mine/util/redeem_http_util";
import { pages } from "@/pages";

const enterFrom = "redeem_windows";

/** A code that gives a course. */
export function redeemCodeIn(text: string): string | undefined {
  return /[A-Za-z0-9]{4}(?:-[A-Za-z0-9]{4}){3}/.exec(text)?.[0];
}

/** Offers the course of a code, until the learner has answered. */
export async function showRedeemDialog(course: RedeemableCourse): Promise<void> {
  const isLogin = await UserAccountManager.instance.isLoginAsync().catch(() => false);
  const { imageUrl, ...args } = course;
  const { redeemCode, courseId, courseName } = args;
  onQZEvent("redeem_windows_show", {
    extMap: { course_id: courseId, course_name: courseName, redeem: masked(redeemCode) },
  });
  const buttonTitle = isLogin ? "立即兑换" : "登录后兑换";
  const answer = await showTokenDialog({ imageUrl, text: "兑换课程，马上学习", buttonTitle });
  if (answer) void openPageAfterLogin(pages.RedeemPage({ ...args, enterFrom }), enterFrom);
}
