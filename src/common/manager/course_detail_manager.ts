import { insertion, mayBeKept, readRow, runOnCourses } from "@/common/manager/course_database";
import { CourseDetail } from "@/common/model/course_detail";
import { badData, get, messageOf } from "@/common/util/http_util";
import type { JsonMap } from "@/toolkit/json";

const jsonColumns = ["count_info", "course", "teacher", "lessons", "stat_infos", "status"];

/** Single courses with their lessons. Those seen once are kept, to show at once the next time. */
export class CourseDetailManager {
  static readonly instance = new CourseDetailManager();

  private constructor() {}

  getCourseDetail(
    courseId: string,
    success: (course: CourseDetail) => void,
    error?: (message: string) => void,
  ): void {
    const fail = (message: string) => error?.(message);
    const isCurrent = mayBeKept();
    const handle = (reply: JsonMap) => {
      if (reply.code !== 0) return fail(messageOf(reply));
      const course = CourseDetail.fromJson(reply.data);
      if (!course) return fail(badData);
      if (isCurrent()) void this.keep(courseId, course);
      success(course);
    };
    void get(`/qz_course/v1/course/${encodeURIComponent(courseId)}`, handle, {
      errorCallback: fail,
    });
  }

  async getCacheCourseDetail(courseId: string): Promise<CourseDetail | undefined> {
    const sql = "select * from CourseDetail where course_id = ?";
    const [row] = await runOnCourses([{ sql, values: [courseId] }]);
    return row && CourseDetail.fromJson(readRow(row, jsonColumns));
  }

  private async keep(courseId: string, course: CourseDetail): Promise<void> {
    const row = course.toJson();
    if (row) await runOnCourses([insertion("CourseDetail", { course_id: courseId, ...row })]);
  }
}

/** A course with its lessons, as the service knows it now. */
export function loadCourse(courseId: string): Promise<CourseDetail | undefined> {
  return new Promise((resolve) =>
    CourseDetailManager.instance.getCourseDetail(courseId, resolve, () => resolve(undefined)),
  );
}
