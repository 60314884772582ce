import { CourseManager } from "@/course/manager/course_manager";
import { type CourseDetail, getLessonFromLessonID } from "@/course/model/course_detail";
import { CourseDetailManager } from "@/home/manager/course_detail_manager";

/** Whether the lesson must still be bought; also true when that cannot be found out. */
export async function needsPurchase(lessonId: string): Promise<boolean> {
  const courseId = await courseOf(lessonId);
  const course = courseId === undefined ? undefined : await detailOf(courseId);
  const lesson = getLessonFromLessonID(course?.lessons, lessonId);
  return !course || !lesson || !(lesson.free || course.hasBought);
}

function courseOf(lessonId: string): Promise<string | undefined> {
  return new Promise((resolve) =>
    CourseManager.instance.getClassDetail(
      lessonId,
      (lesson) => resolve(lesson.courseId),
      () => resolve(undefined),
    ),
  );
}

function detailOf(courseId: string): Promise<CourseDetail | undefined> {
  return new Promise((resolve) =>
    CourseDetailManager.instance.getCourseDetail(courseId, resolve, () => resolve(undefined)),
  );
}
