import type { HttpHeaders } from "@/channels/network";
import type { DataFrom, Reply } from "@/channels/service/route";
import { LessonType } from "@/common/model/lesson_types";
import { ask, askFor, get, post, upload } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Outbox } from "@/common/util/outbox";
import { Lesson } from "@/course/model/lesson";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, isMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "QZCourseManager";

/** The lessons of the service. */
export class CourseManager {
  static readonly instance = new CourseManager();

  private constructor() {}

  /** Answers a text to show where it fails. */
  getClassDetail(lessonId: string): Promise<Lesson | string> {
    return askFor(get, "/qz_course/v1/class", readLesson, { lesson_id: lessonId });
  }

  startClass(lessonId: string | undefined, courseId: string | undefined): void {
    if (lessonId) void this.tellStart("/qz_course/v1/class", lessonId, courseId);
  }

  startChallenge(lessonId: string): void {
    void this.tellStart("/qz_course/v1/challenge", lessonId);
  }

  /** Tells the service, and who shows what is being learned. */
  private async tellStart(
    path: "/qz_course/v1/class" | "/qz_course/v1/challenge",
    lessonId: string,
    courseId?: string,
  ): Promise<void> {
    const isHere = watchLearner();
    if (typeof (await ask(post, path, { lesson_id: lessonId })) === "string") return;
    const data = courseId ?? (await courseIdOf(lessonId));
    if (!data || !isHere()) return;
    NotificationCenter.instance.postNotificationWithName("gotoClass", { data });
  }

  endClass(lessonId: string | undefined): void {
    if (!lessonId) return;
    void Alog.info(tag, `post class status, lessonId = ${lessonId}`);
    void endedClasses.post(lessonId);
  }
}

const endedClasses = new Outbox({ name: "end_class", send: postEnd });

async function postEnd(lessonId: string, headers: HttpHeaders): Promise<Reply<unknown> | string> {
  const options = { headers, timeout: 30 };
  try {
    const form = { lesson_id: lessonId };
    const { statusCode, body } = await upload("/qz_course/v1/end_class", form, options);
    const reply = parseJson(new TextDecoder().decode(body));
    if (statusCode === 200 && isMap(reply)) return reply;
    throw new Error(`No reply, status ${statusCode}`);
  } catch (error) {
    void Alog.error(tag, `post class status failed, error = ${textOf(error)}`);
    return "";
  }
}

/** The service says for how many seconds its films can be had, the app keeps until when. */
function readLesson(data: DataFrom<"GET /qz_course/v1/class">): Lesson | undefined {
  if (!isMap(data.lesson_data)) return undefined;
  const lifetime = asInt(data.expr);
  const expr = lifetime === undefined ? undefined : Date.now() + lifetime * 1000;
  return Lesson.fromMap(LessonType.classType, { ...data, expr });
}

/** Undefined when the lesson cannot be had. */
export async function courseIdOf(lessonId: string): Promise<string | undefined> {
  const lesson = await CourseManager.instance.getClassDetail(lessonId);
  return typeof lesson === "string" ? undefined : lesson.courseId;
}
