import type { DataFrom } from "@/channels/service/route";
import { insertion, readRow, runOnCourses } from "@/common/manager/course_database";
import { CourseDetail } from "@/common/model/course_detail";
import { askFor, get } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";

const jsonColumns = ["count_info", "course", "teacher", "lessons", "stat_infos", "status"];

/** Single courses with their lessons. Those seen once are kept, to show at once the next time. */
export class CourseDetailManager {
  static readonly instance = new CourseDetailManager();

  private constructor() {}

  /** Answers a text to show where it fails. */
  async getCourseDetail(courseId: string): Promise<CourseDetail | string> {
    const isHere = watchLearner();
    const id = encodeURIComponent(courseId);
    const course = await askFor(get, `/qz_course/v1/course/${id}`, readCourse);
    if (typeof course !== "string" && isHere()) void this.keep(courseId, course);
    return course;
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

function readCourse(data: DataFrom<"GET /qz_course/v1/course/:id">): CourseDetail | undefined {
  const detail = CourseDetail.fromJson(data);
  return detail?.course && detail.lessons && detail;
}

/** A course with its lessons, as the service knows it now; undefined when it cannot be had. */
export async function loadCourse(courseId: string): Promise<CourseDetail | undefined> {
  const course = await CourseDetailManager.instance.getCourseDetail(courseId);
  return typeof course === "string" ? undefined : course;
}
