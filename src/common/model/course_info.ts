/*
 * Reads the card of a course and writes it back for a later fromJson. The nested course, teacher
 * and counts are read by their own classes. A card is dropped unless it can be opened and named,
 * so lists of cards need no further check for that; a missing teacher or missing counts do not
 * matter.
 */
import type { CourseCard } from "@/channels/service/course";
import { Course } from "@/common/model/course";
import { CourseCountInfo } from "@/common/model/course_count_info";
import { Teacher } from "@/common/model/teacher";
import { asText, isMap, type JsonMap } from "@/toolkit/json";

/** The card of a course on the home page and among the courses that the learner owns. */
export class CourseInfo {
  id: string | undefined;
  firstLesson: string | undefined;
  latestTakenVid: string | undefined;
  latestTakenLesson: string | undefined;
  teacher: Teacher | undefined;
  course: Course | undefined;
  hasBought = false;
  countInfo: CourseCountInfo | undefined;

  /** Undefined without an id, by which it is opened, or a name. */
  static fromJson(this: void, json: unknown): CourseInfo | undefined {
    if (!isMap<CourseCard>(json)) return undefined;
    const course = Course.fromJson(json.course);
    // The card's own id wins; the course's id is used only where the card has none.
    const id = asText(json.id) ?? course?.id;
    // Empty texts are turned away here as well. After this line the course is known to exist.
    if (!id || !course?.name) return undefined;
    // The id also goes the other way: a course without one takes the card's, so code that gets
    // just the course can still tell which it is.
    course.id ??= id;
    const info = new CourseInfo();
    info.id = id;
    info.course = course;
    info.firstLesson = asText(json.first_lesson);
    info.latestTakenVid = asText(json.latest_taken_vid);
    info.latestTakenLesson = asText(json.latest_taken_lesson);
    info.teacher = Teacher.fromJson(json.teacher);
    info.hasBought = json.has_bought === 1;
    info.countInfo = CourseCountInfo.fromJson(json.count_info);
    return info;
  }

  /**
   * A missing teacher or course leaves out its key altogether. has_bought goes out as 1 or 0,
   * because fromJson accepts only the number 1 as bought.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      latest_taken_vid: this.latestTakenVid,
      ...(this.teacher && { teacher: this.teacher.toJson() }),
      ...(this.course && { course: this.course.toJson() }),
      latest_taken_lesson: this.latestTakenLesson,
      first_lesson: this.firstLesson,
      has_bought: this.hasBought ? 1 : 0,
    };
  }
}
