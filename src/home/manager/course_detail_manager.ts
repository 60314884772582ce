/*
 * Fetches one course from the service and keeps it in the course database. getCourseDetail asks
 * the service without a look at the kept row; a caller who wants something to show meanwhile calls
 * getCacheCourseDetail as well.
 */
import { CourseDetail } from "@/common/model/course_detail";
import { get } from "@/common/util/http_util";
import { insertion, readRow, runOnCourses } from "@/home/manager/course_database";
import { asText } from "@/toolkit/json";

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
    const handle = ({ code, msg, data }: Record<string, unknown>) => {
      const course = code === 0 ? CourseDetail.fromJson(data) : undefined;
      // A code other than 0 and data that yields no course end alike, with the service's own text
      // if there is one.
      if (!course) return fail(asText(msg) ?? "返回数据异常");
      // Not awaited, so that success does not wait for the database.
      void this.keep(courseId, course);
      success(course);
    };
    void get(`/qz_course/v1/course/${encodeURIComponent(courseId)}`, handle, {
      errorCallback: fail,
    });
  }

  async getCacheCourseDetail(courseId: string): Promise<CourseDetail | undefined> {
    const sql = "select * from CourseDetail where course_id = ?";
    // Without a kept row the answer is undefined.
    const [row] = await runOnCourses([{ sql, values: [courseId] }]);
    return row && CourseDetail.fromJson(readRow(row, jsonColumns));
  }

  private async keep(courseId: string, course: CourseDetail): Promise<void> {
    const row = course.toJson();
    if (row) await runOnCourses([insertion("CourseDetail", { course_id: courseId, ...row })]);
  }
}
