import type { ClassContent, ClassLesson } from "@/channels/service/course";
import {
  ChallengeInteractType,
  LessonInteractType,
  LessonStatusType,
  LessonType,
} from "@/common/model/lesson_types";
import { Teacher } from "@/common/model/teacher";
import type { Subtitle } from "@/course/model/subtitle";
import { Video } from "@/course/model/video";
import { asEnum, asInt, asList, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";

const noNextLesson = "-1";

/** A lesson to play: its clips, and the order of its sentences. */
export class Lesson {
  courseId: string | undefined;
  lessonId: string | undefined;
  name: string | undefined;
  status: LessonStatusType | undefined;
  interactType: LessonInteractType | undefined;
  challengeInteractType: ChallengeInteractType | undefined;
  startVideoIndex: string | undefined;
  lessonVideos: Map<string, Video> | undefined;
  textVideos: string[] | undefined;
  /** When its resources expire, in milliseconds since the epoch. */
  expiredTime: number | undefined;
  nextLessonId: string | undefined;
  teacher: Teacher | undefined;
  resUrl: string | undefined;

  static fromMap(type: LessonType, data: Unread<ClassLesson>): Lesson {
    const lesson = new Lesson();
    const { lesson_data: content } = data;
    if (!isMap<ClassContent>(content)) return lesson;
    const isClass = type === LessonType.classType;
    const videos = isClass ? content.lesson_videos : content.challenge_videos;
    const entries = Object.entries(fieldsOf(videos));
    lesson.lessonVideos = new Map(
      entries
        .filter(([, video]) => video != null)
        .map(([key, video]) => [key, Video.fromMap(video)]),
    );
    lesson.lessonId = asText(data.lesson_id);
    lesson.courseId = asText(content.course_id);
    lesson.name = asText(content.name);
    lesson.status = asEnum(data.status, LessonStatusType, LessonStatusType.unStarted);
    lesson.interactType = asEnum(
      content.interact_type,
      LessonInteractType,
      LessonInteractType.feedback,
    );
    lesson.challengeInteractType = asEnum(
      content.interact_type_challenge,
      ChallengeInteractType,
      ChallengeInteractType.normal,
    );
    lesson.startVideoIndex = asText(isClass ? content.lesson_root_id : content.challenge_root_id);
    lesson.textVideos = asList(content.text_videos, asText) ?? [];
    lesson.expiredTime = asInt(data.expr);
    const next = asText(data.next_lesson)?.trim();
    if (next !== noNextLesson) lesson.nextLessonId = next;
    lesson.teacher = Teacher.fromJson(data.teacher);
    lesson.resUrl = asText(data.zip_url);
    return lesson;
  }

  get isLandscapeMode(): boolean {
    return this.interactType === LessonInteractType.videoLandscape;
  }

  /** Also one of an unknown kind. */
  get hasChallenge(): boolean {
    return this.challengeInteractType !== ChallengeInteractType.noChallenge;
  }

  /** The sentences in order; their places are the sentence numbers of the lesson. */
  get subtitleList(): Subtitle[] {
    return this.sentences.map(([, subtitle]) => subtitle);
  }

  videoForVideoKey(key: string | undefined): Video | undefined {
    return key === undefined ? undefined : this.lessonVideos?.get(key);
  }

  videoKeyForSubtitle(subtitle: Subtitle | undefined): string | undefined {
    if (!subtitle) return undefined;
    return this.sentences.find(([, each]) => each.equals(subtitle))?.[0];
  }

  copyWith(changes: Partial<Lesson>): Lesson {
    const given = Object.entries(changes).filter(([, value]) => value !== undefined);
    return Object.assign(new Lesson(), this, Object.fromEntries(given));
  }

  private get sentences(): [key: string, subtitle: Subtitle][] {
    return (this.textVideos ?? []).flatMap((key) => {
      const first = this.videoForVideoKey(key)?.subtitles[0];
      return first ? [[key, first] as [string, Subtitle]] : [];
    });
  }
}
