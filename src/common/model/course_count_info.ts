/*
 * Carries the lesson counts of a course from JSON and back under the same keys. A missing count
 * stays undefined and does not become 0, so that unknown and none can be told apart.
 */
import type { CourseCounts } from "@/channels/service/course";
import { asInt, isMap, type JsonMap } from "@/toolkit/json";

export class CourseCountInfo {
  lessons: number | undefined;
  pureVideoLessons: number | undefined;
  challengeComplete: number | undefined;
  challengeLessons: number | undefined;

  static fromJson(this: void, json: unknown): CourseCountInfo | undefined {
    if (!isMap<CourseCounts>(json)) return undefined;
    const info = new CourseCountInfo();
    info.lessons = asInt(json.lessons);
    info.pureVideoLessons = asInt(json.pure_video_lessons);
    info.challengeComplete = asInt(json.challenge_complete);
    info.challengeLessons = asInt(json.challenge_lessons);
    return info;
  }

  /**
   * JSON.stringify leaves out undefined counts, so they are undefined again when read back.
   */
  toJson(): JsonMap {
    return {
      lessons: this.lessons,
      pure_video_lessons: this.pureVideoLessons,
      challenge_complete: this.challengeComplete,
      challenge_lessons: this.challengeLessons,
    };
  }
}
