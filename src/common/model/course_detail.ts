/*
 * Builds the page of a course from JSON: the course, its teacher, its counts, its lessons and,
 * keyed by lesson id, the figures and the learner's progress. CourseDetail.fromJson hands each
 * part to the class that reads it, and the constructor then derives from the lessons whether both
 * kinds occur. toJson goes the opposite way with the same keys and number codes, so what it writes
 * can be given to fromJson again. The getters of LessonContent decide the kind of a lesson from
 * its interact type and its challenge type together.
 */
import type { CoursePage, LessonFigures, LessonRow, LessonState } from "@/channels/service/course";
import { Course } from "@/common/model/course";
import { CourseCountInfo } from "@/common/model/course_count_info";
import {
  ChallengeInteractType,
  ClassingStatus,
  LessonInteractType,
} from "@/common/model/lesson_types";
import { Teacher } from "@/common/model/teacher";
import { asEnum, asInt, asList, asText, isMap, type JsonMap } from "@/toolkit/json";

/** A lesson that is listed, but not there yet. */
const inProduction = 4;
/**
 * The service sends a number, not a flag: 2 is free, while 1 and even true are not. toJson writes
 * 2 or 1 to match.
 */
const freeToLearn = 2;

/** One row of a course's list of lessons. */
export class LessonContent {
  id: string | undefined;
  name: string | undefined;
  createTime: number | undefined;
  lastUpdateTime: number | undefined;
  status: number | undefined;
  seconds: number | undefined;
  difficulty: number | undefined;
  coverImage: string | undefined;
  free = false;
  /**
   * This default and the next one also stand in for types that are missing or not in the enums, so
   * a lesson that says nothing of its kind counts as interactive.
   */
  interactType = LessonInteractType.feedback;
  challengeInteractType = ChallengeInteractType.normal;

  static fromJson(this: void, json: unknown): LessonContent | undefined {
    if (!isMap<LessonRow>(json)) return undefined;
    const lesson = new LessonContent();
    lesson.id = asText(json.id);
    lesson.name = asText(json.name);
    lesson.createTime = asInt(json.create_time);
    lesson.lastUpdateTime = asInt(json.last_update_time);
    lesson.status = asInt(json.status);
    lesson.seconds = asInt(json.seconds);
    lesson.difficulty = asInt(json.difficulty);
    lesson.coverImage = asText(json.cover_image);
    lesson.free = json.free === freeToLearn;
    lesson.interactType = asEnum(json.interact_type, LessonInteractType, lesson.interactType);
    lesson.challengeInteractType = asEnum(
      json.interact_type_challenge,
      ChallengeInteractType,
      lesson.challengeInteractType,
    );
    return lesson;
  }

  get isInProduction(): boolean {
    return this.status === inProduction;
  }

  /** One of an unknown kind is not promised, although the lesson may lead to it. */
  get hasChallenge(): boolean {
    return this.challengeInteractType === ChallengeInteractType.normal;
  }

  /**
   * The format alone does not decide: type 8 with challenge type 2 is a pure video, but type 8
   * with challenge type 1 is interactive.
   */
  get isPureVideoLesson(): boolean {
    const { videoLandscape, videoPortrait } = LessonInteractType;
    const isVideo = this.interactType === videoLandscape || this.interactType === videoPortrait;
    return isVideo && !this.hasChallenge;
  }

  /**
   * Excludes isPureVideoLesson, which needs a video type and no challenge. A lesson can still be
   * neither, such as type 7 with challenge type 2.
   */
  get isInteractiveLesson(): boolean {
    return this.interactType === LessonInteractType.feedback || this.hasChallenge;
  }

  /**
   * A lesson of neither kind has no tag to show, and one in production shows none whatever its
   * kind.
   */
  get showsTypeTag(): boolean {
    return !this.isInProduction && (this.isInteractiveLesson || this.isPureVideoLesson);
  }

  /**
   * Writes the types as their enum numbers, with defaults already filled in, so a lesson read back
   * has the same kind.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      name: this.name,
      create_time: this.createTime,
      last_update_time: this.lastUpdateTime,
      status: this.status,
      seconds: this.seconds,
      difficulty: this.difficulty,
      cover_image: this.coverImage,
      free: this.free ? freeToLearn : 1,
      interact_type: this.interactType,
      interact_type_challenge: this.challengeInteractType,
    };
  }
}

/**
 * The figures of one lesson. Unlike LessonContent, it answers damaged JSON with an empty object,
 * so each key in the map has a value.
 */
class LessonInfo {
  lessonTakenCount: number | undefined;
  challengeCompleteCount: number | undefined;

  static fromJson(this: void, json: unknown): LessonInfo {
    const info = new LessonInfo();
    if (!isMap<LessonFigures>(json)) return info;
    info.lessonTakenCount = asInt(json.lesson_taken_count);
    info.challengeCompleteCount = asInt(json.challenge_complete_count);
    return info;
  }

  toJson(): JsonMap {
    return {
      lesson_taken_count: this.lessonTakenCount,
      challenge_complete_count: this.challengeCompleteCount,
    };
  }
}

/** How far the learner is with a lesson. */
export class LessonStatus {
  status = ClassingStatus.not_yet_classing;
  score: number | undefined;
  text: string | undefined;

  static fromJson(this: void, json: unknown): LessonStatus {
    const status = new LessonStatus();
    if (!isMap<LessonState>(json)) return status;
    // Anything but an integer, such as "3", 2.5 or a missing status, counts as not yet begun.
    const index = Number.isInteger(json.status) ? (json.status as number) : 0;
    // Keeps the number within ClassingStatus, so that later lookups by status find a member: 9
    // becomes 7, -2 becomes 0. The upper bound relies on high_score_challenge_success being the
    // last member.
    status.status = Math.min(Math.max(index, 0), ClassingStatus.high_score_challenge_success);
    status.score = asInt(json.score);
    status.text = asText(json.text);
    return status;
  }

  toJson(): JsonMap {
    return { status: this.status, score: this.score, text: this.text };
  }
}

/**
 * Each part may be left out, so an empty CourseDetail can be made before there is any data.
 */
interface CourseDetailFields {
  countInfo?: CourseCountInfo | undefined;
  course?: Course | undefined;
  teacher?: Teacher | undefined;
  lessons?: LessonContent[] | undefined;
  lessonsInfo?: Map<string, LessonInfo> | undefined;
  lessonsStatus?: Map<string, LessonStatus> | undefined;
  hasBought?: boolean | undefined;
  purchasedNumber?: number | undefined;
}

/**
 * The fields are readonly because hasFeedbackAndVideoLesson is worked out once, in the
 * constructor. Changing the lessons in place would leave it stale; build a new detail instead.
 */
export class CourseDetail {
  readonly countInfo: CourseCountInfo | undefined;
  readonly course: Course | undefined;
  readonly teacher: Teacher | undefined;
  readonly lessons: LessonContent[] | undefined;
  readonly lessonsInfo: Map<string, LessonInfo> | undefined;
  readonly lessonsStatus: Map<string, LessonStatus> | undefined;
  readonly hasBought: boolean;
  readonly purchasedNumber: number | undefined;
  /** Whether there are lessons of both kinds, so that they need telling apart. */
  readonly hasFeedbackAndVideoLesson: boolean;

  constructor(fields: CourseDetailFields = {}) {
    this.countInfo = fields.countInfo;
    this.course = fields.course;
    this.teacher = fields.teacher;
    this.lessons = fields.lessons;
    this.lessonsInfo = fields.lessonsInfo;
    this.lessonsStatus = fields.lessonsStatus;
    this.hasBought = fields.hasBought ?? false;
    this.purchasedNumber = fields.purchasedNumber;
    // Missing lessons count as an empty list here, which makes the flag false, while the field
    // itself stays undefined for toJson to notice.
    const { lessons = [] } = fields;
    this.hasFeedbackAndVideoLesson =
      lessons.some((lesson) => lesson.isInteractiveLesson) &&
      lessons.some((lesson) => lesson.isPureVideoLesson);
  }

  /**
   * Only a page that is no map gives undefined. Missing parts are passed on as undefined, so
   * callers must expect a detail without a course or lessons.
   */
  static fromJson(this: void, json: unknown): CourseDetail | undefined {
    if (!isMap<CoursePage>(json)) return undefined;
    return new CourseDetail({
      countInfo: CourseCountInfo.fromJson(json.count_info),
      course: Course.fromJson(json.course),
      teacher: Teacher.fromJson(json.teacher),
      lessons: asList(json.lessons, LessonContent.fromJson),
      lessonsInfo: mapOf(json.stat_infos, LessonInfo.fromJson),
      lessonsStatus: mapOf(json.status, LessonStatus.fromJson),
      hasBought: json.has_bought === 1,
      purchasedNumber: asInt(json.purchased_number),
    });
  }

  /** Null for a detail without its lessons, which is not worth keeping. */
  toJson(): JsonMap | null {
    const { lessons, lessonsInfo, lessonsStatus } = this;
    // All three must be there, but they may be empty: a course with no lessons yet is still
    // written if both maps came with it.
    if (!lessons || !lessonsInfo || !lessonsStatus) return null;
    return {
      count_info: this.countInfo?.toJson() ?? null,
      course: this.course?.toJson() ?? null,
      teacher: this.teacher?.toJson() ?? null,
      lessons: lessons.map((lesson) => lesson.toJson()),
      stat_infos: jsonOf(lessonsInfo),
      status: jsonOf(lessonsStatus),
      has_bought: this.hasBought ? 1 : 0,
      purchased_number: this.purchasedNumber,
    };
  }
}

/**
 * Gives the first match, or undefined when the lessons are not loaded or none has the id. Ids are
 * compared as text.
 */
export function getLessonFromLessonID(
  lessons: readonly LessonContent[] | undefined,
  lessonId: string,
): LessonContent | undefined {
  return lessons?.find((lesson) => lesson.id === lessonId);
}

/**
 * Object keys are text, so a key 1 becomes "1" and fits the ids that LessonContent reads as text.
 * Undefined means that the whole part was missing, which toJson treats differently from an empty
 * map.
 */
function mapOf<T>(json: unknown, build: (json: unknown) => T): Map<string, T> | undefined {
  if (!isMap(json)) return undefined;
  return new Map(Object.entries(json).map(([key, value]) => [key, build(value)]));
}

/**
 * Undoes mapOf. JSON.stringify would write a Map as {}, so its entries have to be copied into a
 * plain object first.
 */
function jsonOf(map: Map<string, { toJson(): JsonMap }>): JsonMap {
  return Object.fromEntries([...map].map(([key, value]) => [key, value.toJson()]));
}
