import { beforeEach, expect, test } from "vitest";
import { LessonStatusType } from "@/common/model/lesson_types";
import { nobody, setLearner } from "@/common/util/learner";
import { CourseManager } from "@/course/manager/course_manager";
import type { Lesson } from "@/course/model/lesson";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const courses = CourseManager.instance;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner(nobody);
});

test("a lesson that ends while the network stumbles counts as taken", async () => {
  let tries = 0;
  phone.respond("POST /qz_course/v1/end_class", (_, real) =>
    ++tries === 1 ? { status: 504 } : real(),
  );
  courses.endClass("1101");
  const status = async () => ((await courses.getClassDetail("1101")) as Lesson).status;
  await expect.poll(status).toBe(LessonStatusType.classFinished);
});
