import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { get } from "@/common/util/http_util";
import { openPage, tryLogin } from "@/common/util/push_page_route";
import { canShowDialog } from "@/common/util/ui_utils";
import { showTokenDialog } from "@/mine/component/token_dialog";
import type { RedeemPageArgs } from "@/mine/container/redeem_page";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { asText, isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

interface RedeemedCourse {
  courseId?: string | undefined;
  courseName?: string | undefined;
  imageUrl?: string | undefined;
}

const enterFrom = "redeem_windows";
const redeemNow = "立即兑换";
const signInFirst = "登录后兑换";

function extractRedeemCode(text: string | null | undefined): string | undefined {
  return /[A-Za-z0-9]{4}(?:-[A-Za-z0-9]{4}){3}/.exec(text ?? "")?.[0];
}

/** Whether a text holds a code that gives a course. */
export function isRedeemToken(text: string | null | undefined): boolean {
  return extractRedeemCode(text) !== undefined;
}

/** The course that a code gives, empty for an unknown code; null when that cannot be asked. */
function redeemCourserInfo(redeemCode = ""): Promise<RedeemedCourse | null> {
  return new Promise((resolve) => {
    const logError = (reason: string) =>
      void Alog.error("QZRedeemManager", `获取imageUrl失败: ${reason}`);
    const errorCallback = (reason: string) => {
      logError(reason);
      resolve(null);
    };
    const handle = ({ msg, data }: JsonMap) => {
      if (msg !== "success") {
        logError(textOf(msg ?? ""));
        return resolve({});
      }
      const course = isMap(data) && isMap(data.course) ? data.course : {};
      resolve({
        courseId: asText(course.course_id),
        courseName: asText(course.name),
        imageUrl: asText(course.cover_image),
      });
    };
    const params = { redeem_code: redeemCode };
    void get("/qz_pay/v1/redeem_code_info", handle, { params, errorCallback });
  });
}

/**
 * Offers the course of the code in `text`. Answers true once that dialog has been closed, false for
 * a code that gives none, and null when it could not be offered now.
 */
export async function showRedeemDialog(text: string): Promise<boolean | null> {
  const redeemCode = extractRedeemCode(text);
  const course = await redeemCourserInfo(redeemCode);
  if (!course || !canShowDialog()) return null;
  if (!redeemCode || !course.imageUrl) return false;
  const isLogin = await UserAccountManager.instance.isLoginAsync().catch(() => false);
  const { courseId = "", courseName = "", imageUrl } = course;
  onQZEvent("redeem_windows_show", {
    extMap: { course_id: courseId, course_name: courseName, redeem: redeemCode },
  });
  const buttonTitle = isLogin ? redeemNow : signInFirst;
  const answer = await showTokenDialog({ imageUrl, text: "兑换课程，马上学习", buttonTitle });
  if (answer) void redeemAfterLogin({ redeemCode, courseId, courseName, enterFrom });
  return true;
}

async function redeemAfterLogin(course: RedeemPageArgs): Promise<void> {
  if (await tryLogin(enterFrom)) void openPage(pages.RedeemPage(course));
}
