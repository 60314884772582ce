/*
 * Checks how the course page and the course card are read from JSON, and that both survive being
 * written out and read again. The tables cover what the lesson models derive from raw numbers: the
 * kind of a lesson, its tag, whether it is free and how far the learner is.
 */
import { expect, test } from "vitest";
import { CourseDetail, LessonContent, LessonStatus } from "@/common/model/course_detail";
import { CourseInfo } from "@/common/model/course_info";
import { ClassingStatus } from "@/common/model/lesson_types";

const interactive = { id: "1", interact_type: 4, interact_type_challenge: 2 };
const pureVideo = { id: "2", interact_type: 8, interact_type_challenge: 2 };

// Type 12 is not in the enum, so the default, feedback, stays. Type 8 is a portrait video, which
// is interactive unless challenge type 2 says that it has no challenge. Type 7 without a challenge
// is neither kind and gets no tag.
test.each([
  [{ interact_type: 12, interact_type_challenge: 2 }, { isInteractiveLesson: true }],
  [{ interact_type: 8 }, { isInteractiveLesson: true, isPureVideoLesson: false }],
  [pureVideo, { isInteractiveLesson: false, isPureVideoLesson: true, showsTypeTag: true }],
  [{ ...pureVideo, status: 4 }, { showsTypeTag: false }],
  [{ interact_type: 7, interact_type_challenge: 2 }, { showsTypeTag: false }],
  [{ free: 2 }, { free: true }],
  [{ free: 1 }, { free: false }],
  [{ free: true }, { free: false }],
])("the lesson row %o is %o", (json, expected) => {
  expect(LessonContent.fromJson(json)).toMatchObject(expected);
});

// Numbers are clamped to 0 to 7, so 9 becomes 7 and -2 becomes 0. The text "3" is no integer and
// counts as 0.
test.each([
  [9, ClassingStatus.high_score_challenge_success],
  [-2, ClassingStatus.not_yet_classing],
  ["3", ClassingStatus.not_yet_classing],
  [3, ClassingStatus.challenging],
])("the learner's status %o of a lesson reads as %i", (status, expected) => {
  expect(LessonStatus.fromJson({ status }).status).toBe(expected);
});

test.each([
  [[], false],
  [[pureVideo, pureVideo], false],
  [[pureVideo, interactive], true],
  [undefined, false],
])("lessons need telling apart only where there are both kinds (%#)", (lessons, expected) => {
  expect(CourseDetail.fromJson({ lessons })?.hasFeedbackAndVideoLesson).toBe(expected);
});

test("a course detail is the same after it was kept on the phone", () => {
  const detail = CourseDetail.fromJson({
    count_info: { lessons: 2, pure_video_lessons: 1, challenge_complete: 0, challenge_lessons: 1 },
    course: { id: 7, name: "Coffee Talk", no_red_packet: 1, description: [{ text: "Hi" }] },
    teacher: { id: "3", name: "Leo", label: ["patient"] },
    lessons: [{ ...interactive, free: 2, last_update_time: 1_780_000_000 }, pureVideo],
    stat_infos: { 1: { lesson_taken_count: 12, challenge_complete_count: 3 } },
    status: { 1: { status: 6, score: 91, text: "挑战成功" } },
    has_bought: 1,
    purchased_number: 1999,
  });
  // Looks at the first reading by itself, since the comparison below would also pass if both
  // readings lost the same field.
  expect(detail).toMatchObject({ hasBought: true, course: { id: "7", noRedPacket: true } });
  // Going through real text drops undefined fields and turns keys into strings, as keeping it
  // would.
  const kept: unknown = JSON.parse(JSON.stringify(detail?.toJson()));
  expect(CourseDetail.fromJson(kept)).toEqual(detail);
  // The list of lessons is there, but both maps are missing, so there is nothing to keep.
  expect(CourseDetail.fromJson({ lessons: [] })?.toJson()).toBeNull();
});

test("a course card takes its course's id where it has none", () => {
  const card = CourseInfo.fromJson({
    course: { id: "c1", name: "Travel" },
    teacher: { name: "Leo", label: ["patient", 5] },
    has_bought: 1,
  });
  expect(card).toMatchObject({ id: "c1", hasBought: true, teacher: { name: "Leo" } });
  // One label that is not text costs the whole list, but not the teacher.
  expect(card?.teacher?.label).toBeUndefined();
  expect(CourseInfo.fromJson(JSON.parse(JSON.stringify(card?.toJson())))).toEqual(card);
});
