import { UserAccountManager } from "@/common/manager/user_account_manager";
import { tryLogin } from "@/common/util/push_page_route";
import { CourseManager } from "@/course/manager/course_manager";
import {
  type CourseDetail,
  getLessonFromLessonID,
  type LessonContent,
} from "@/course/model/course_detail";
import { CourseDetailManager } from "@/home/manager/course_detail_manager";
import { buyCourse } from "@/pay/manager/course_pay_manager";

interface Known {
  course: CourseDetail;
  lesson: LessonContent;
}

let isChecking = false;

export interface CheckOptions {
  isFree?: boolean | undefined;
  course?: CourseDetail | undefined;
  lesson?: LessonContent | undefined;
  onError?: () => void;
}

/** Answers whether the learner may enter the lesson. Who may not is led to the purchase. */
export async function checkPurchaseState(
  lessonId: string,
  enterFrom: string,
  { isFree = false, course, lesson, onError }: CheckOptions = {},
): Promise<boolean> {
  if (isFree) return true;
  if (course && lesson) return mayEnter({ course, lesson }, enterFrom);
  if (isChecking) return false;
  const known = await find(lessonId);
  if (known) return mayEnter(known, enterFrom);
  onError?.();
  return false;
}

async function mayEnter({ course, lesson }: Known, enterFrom: string): Promise<boolean> {
  if (lesson.free) return true;
  if (!course.hasBought) {
    void buyCourse(course, enterFrom);
    return false;
  }
  return UserAccountManager.instance.isLogin || tryLogin(enterFrom);
}

async function find(lessonId: string): Promise<Known | undefined> {
  isChecking = true;
  try {
    const courseId = await new Promise<string | undefined>((resolve) =>
      CourseManager.instance.getClassDetail(
        lessonId,
        (lesson) => resolve(lesson.courseId),
        () => resolve(undefined),
      ),
    );
    if (courseId === undefined) return undefined;
    const course = await new Promise<CourseDetail | undefined>((resolve) =>
      CourseDetailManager.instance.getCourseDetail(courseId, resolve, () => resolve(undefined)),
    );
    const lesson = getLessonFromLessonID(course?.lessons, lessonId);
    return course && lesson && { course, lesson };
  } finally {
    isChecking = false;
  }
}
