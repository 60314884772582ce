import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseDetail, LessonContent } from "@/common/model/course_detail";
import { tryLogin } from "@/common/util/push_page_route";
import { watchPlace } from "@/common/util/route_utils";
import { findLesson, type KnownLesson } from "@/course/util/find_lesson";
import { buyCourse } from "@/pay/manager/course_pay_manager";
import { within } from "@/toolkit/timer";

/** The sign of loading does not last much longer. */
const patience = 29_000;

/** Whether somebody waits for the lesson that is being looked for. */
let isAwaited = () => false;

export interface CheckOptions {
  isFree?: boolean | undefined;
  course?: CourseDetail | undefined;
  lesson?: LessonContent | undefined;
}

/** Answers whether the learner may enter the lesson. Who may not is led to the purchase. */
export async function checkPurchaseState(
  lessonId: string,
  enterFrom: string,
  { isFree = false, course, lesson }: CheckOptions = {},
): Promise<boolean> {
  if (isFree) return true;
  if (course && lesson) return mayEnter({ course, lesson }, enterFrom);
  if (isAwaited()) return false;
  const isStillThere = watchPlace();
  isAwaited = isStillThere;
  const search = within(patience, findLesson(lessonId)).catch(() => undefined);
  const known = await QZToast.whileLoading(search, isStillThere);
  if (isAwaited === isStillThere) isAwaited = () => false;
  // Who has gone elsewhere meanwhile is left alone there.
  if (!isStillThere()) return false;
  if (known) return mayEnter(known, enterFrom);
  QZToast.showNetworkErrorToast();
  return false;
}

async function mayEnter({ course, lesson }: KnownLesson, enterFrom: string): Promise<boolean> {
  if (lesson.free) return true;
  if (!course.hasBought) {
    void buyCourse(course, enterFrom);
    return false;
  }
  return UserAccountManager.instance.isLogin || tryLogin(enterFrom);
}
