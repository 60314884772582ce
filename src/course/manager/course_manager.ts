import { get } from "@/common/util/http_util";
import { Lesson } from "@/course/model/lesson";
import { LessonType } from "@/course/model/lesson_types";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, isMap, type JsonMap } from "@/toolkit/json";

const tag = "QZCourseManager";

/** The lessons of the service. */
export class CourseManager {
  static readonly instance = new CourseManager();

  private constructor() {}

  getClassDetail(
    lessonId: string,
    success: (lesson: Lesson) => void,
    error?: (message: string) => void,
  ): void {
    const fail = (message: string) => {
      void Alog.error(tag, `get lesson detail failed, error: ${message}, lesssonId = ${lessonId}`);
      error?.(message);
    };
    const handle = ({ data }: JsonMap) => {
      if (!isMap(data)) return fail("返回数据异常");
      success(Lesson.fromMap(LessonType.classType, withExpiry(data)));
    };
    void get("/qz_course/v1/class", handle, {
      params: { lesson_id: lessonId },
      errorCallback: fail,
    });
  }
}

/** The service says for how many seconds its films can be had, the app keeps until when. */
function withExpiry(data: JsonMap): JsonMap {
  const lifetime = asInt(data.expr);
  if (lifetime === undefined) throw new TypeError("The lesson does not say how long it lasts");
  return { ...data, expr: Date.now() + lifetime * 1000 };
}
