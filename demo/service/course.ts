/*
 * Answers the app's course requests by joining the course data with the learner's account and
 * stored results. Each handler takes the learner from the request context and replies through
 * success or failure. Finishing a class writes a status that the next request for that lesson
 * reads back.
 */
import type { CourseRoutes } from "@/channels/service/course";
import { accountOf } from "./accounts";
import { lessonDataOf } from "./class";
import { failure, success } from "./envelope";
import { cardsFor, courseDetailOf, courseIdOf } from "./lessons";
import { people } from "./people";
import { learnerOf, progress, putResult, resultOf } from "./results";
import { serve } from "./serve";

export const course = serve<CourseRoutes>({
  "GET /qz_course/v1/praise_pop_window_config": (context) =>
    success(context, {
      text: "练了几天口语，感觉怎么样？给我们一个好评，让更多人一起开口说英语。",
      version: 1,
    }),
  "GET /qz_course/v1/homepage": (context) =>
    success(context, { courses: cardsFor(accountOf(context)) }),
  "GET /qz_course/v1/course/:id": (context) => {
    const detail = courseDetailOf(context.req.param("id"), accountOf(context));
    return detail ? success(context, detail) : failure(context, 1004, "课程不存在");
  },
  "GET /qz_course/v1/class": (context) => {
    // A missing parameter becomes an empty string and goes through the same lookup as an unknown
    // lesson.
    const lessonId = context.req.query("lesson_id") ?? "";
    const detail = courseDetailOf(courseIdOf(lessonId), accountOf(context));
    const lesson = detail?.lessons.find(({ id }) => id === lessonId);
    // An unknown course and an unknown lesson get the same reply.
    if (!detail || !lesson) return failure(context, 1004, "课程不存在");
    return success(context, {
      lesson_id: lessonId,
      status: resultOf(learnerOf(context), lessonId).status,
      expr: 3600,
      next_lesson: -1,
      teacher: detail.teacher,
      zip_url: "",
      lesson_data: lessonDataOf(detail, lesson),
    });
  },
  "POST /qz_course/v1/class": (context) => success(context, {}),
  "POST /qz_course/v1/end_class": async (context) => {
    const { lesson_id } = await context.req.parseBody<{ lesson_id: string }>();
    // Spreading the stored result first keeps its other fields; only the status is replaced.
    putResult({ ...resultOf(learnerOf(context), lesson_id), status: progress.classFinished });
    return success(context, { button_text: "继续学习" });
  },
  "GET /qz_pay/v1/red_packet_broadcast": (context) => {
    // With fewer than six people the list is just shorter.
    const lucky = people.all().slice(0, 6);
    // Amounts rise by position, from 1.00 for the first to 2.50 for the sixth.
    const broadcast = lucky.map(({ id, nickname }, index) => ({
      text: `${nickname} 挑战成功，获得${(1 + 0.3 * index).toFixed(2)}元`,
      avatar: `https://www.mirelo.example/avatar/${id}.svg`,
    }));
    return success(context, { broadcast });
  },
});
