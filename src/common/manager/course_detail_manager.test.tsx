/*
 * Checks that a kept course is found again by its own learner only, and that an incomplete reply
 * becomes a failure text.
 */
import { expect, test } from "vitest";
import { CourseDetailManager } from "@/common/manager/course_detail_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Completer } from "@/toolkit/completer";
import { startPhone } from "../../../demo/phone/phone";

const courses = CourseDetailManager.instance;
const account = UserAccountManager.instance;

test("a course that was seen is kept for its learner alone", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await account.oneKeyLogin();
  await courses.getCourseDetail("13");
  const kept = () => courses.getCacheCourseDetail("13");
  // getCourseDetail does not wait until the course is written, hence the poll.
  await expect.poll(kept).toMatchObject({ course: { id: "13" } });

  const late = new Completer();
  // Holds the real reply back until late completes, so that the logout falls between request and
  // answer.
  const stop = phone.respond("GET /qz_course/v1/course/13", async (_, real) => {
    const reply = await real();
    await late.promise;
    return reply;
  });
  const request = courses.getCourseDetail("13");
  await expect.poll(() => phone.requests.at(-1)?.path).toContain("/course/13");
  await account.logout();
  expect(await kept()).toBeUndefined();
  late.complete();
  await request;
  stop();
  // The reply came after the learner had changed, so it must not have been written to the cache.
  expect(await kept()).toBeUndefined();
});

test("a reply without the course or its lessons is a failure", async () => {
  const phone = await startPhone({ frame: false });
  // Each reply lacks one of the two parts that readCourse demands.
  for (const data of [{ course: { id: "13" } }, { lessons: [] }]) {
    phone.respond("GET /qz_course/v1/course/13", { body: { code: 0, data } });
    expect(await courses.getCourseDetail("13")).toBeTypeOf("string");
  }
});
