import { loadCourse } from "@/common/manager/course_detail_manager";
import {
  type CourseDetail,
  getLessonFromLessonID,
  type LessonContent,
} from "@/common/model/course_detail";
import { courseIdOf } from "@/course/manager/course_manager";

export interface KnownLesson {
  course: CourseDetail;
  lesson: LessonContent;
}

/** A lesson with its course, as the service knows them. */
export async function findLesson(lessonId: string): Promise<KnownLesson | undefined> {
  const courseId = await courseIdOf(lessonId);
  return courseId === undefined ? undefined : lessonIn(await loadCourse(courseId), lessonId);
}

export function lessonIn(
  course: CourseDetail | undefined,
  lessonId: string,
): KnownLesson | undefined {
  const lesson = getLessonFromLessonID(course?.lessons, lessonId);
  return course && lesson && { course, lesson };
}
