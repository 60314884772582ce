import { learnerStore } from "@/common/util/learner";
import { VideoPosition } from "@/course/model/video";
import { parseJson } from "@/toolkit/json";

type Id = string | undefined;

const studyKey = "current_study_lesson";

export enum LessonProgressStatus {
  classing,
  challenging,
}

/** How far the learner is in lessons, as this phone knows it. */
export class ClassProgressManager {
  static readonly instance = new ClassProgressManager();

  private constructor() {}

  /** Where a lesson goes on. */
  async getLessonProgress(lessonId: Id): Promise<VideoPosition | undefined> {
    const text = (await learnerStore()).getString(`lesson_progress_${lessonId}`);
    try {
      return text === undefined ? undefined : VideoPosition.fromMap(parseJson(text));
    } catch {
      return undefined;
    }
  }

  /** `store` is that of whoever has opened the lesson: she may be gone by now. */
  async recordLessonProgress(
    lessonId: Id,
    position: VideoPosition,
    store = learnerStore(),
  ): Promise<void> {
    if (!lessonId || position.videoId === undefined || position.beginMs === undefined) return;
    const text = JSON.stringify(position.toMap());
    await (await store).setString(`lesson_progress_${lessonId}`, text);
  }

  /** The lesson of a course that was opened last. */
  async getCourseProgress(courseId: Id): Promise<string | undefined> {
    if (courseId === undefined) return undefined;
    return (await learnerStore()).getString(`course_progress_${courseId}`);
  }

  async recordCourseProgress(courseId: Id, lessonId: Id): Promise<void> {
    if (!courseId || !lessonId) return;
    await (await learnerStore()).setString(`course_progress_${courseId}`, lessonId);
  }

  /** Whether the learner has been in a lesson before. */
  async getAttendLessonRecord(lessonId: Id): Promise<boolean> {
    return (await learnerStore()).getBool(`attend_lesson_record_${lessonId}`) ?? false;
  }

  async recordAttendLesson(lessonId: Id): Promise<void> {
    if (!lessonId) return;
    await (await learnerStore()).setBool(`attend_lesson_record_${lessonId}`, true);
  }

  /** The lessons that were opened, the latest first. */
  async getCurrentStudyLessons(): Promise<string[]> {
    return (await learnerStore()).getStringList(studyKey) ?? [];
  }

  async addCurrentStudyLesson(lessonId: Id): Promise<void> {
    if (!lessonId) return;
    const store = await learnerStore();
    // From here on in one go: another lesson may be opened at the same moment.
    const others = (store.getStringList(studyKey) ?? []).filter((each) => each !== lessonId);
    await store.setStringList(studyKey, [lessonId, ...others]);
  }

  /** In which part of a lesson the learner was last. */
  async recordLessonProgressStatus(lessonId: Id, status: LessonProgressStatus): Promise<void> {
    if (!lessonId) return;
    await (await learnerStore()).setInt(`lesson_status_${lessonId}`, status);
  }

  /** What a learner who asks for a challenge goes on with. */
  async saveLatestChallengeLesson(lessonId: string, teacherAvatar: string): Promise<void> {
    if (!lessonId) return;
    const store = await learnerStore();
    await store.setString("LatestChallengeLesson", lessonId);
    await store.setString("LatestChallengeTeacher", teacherAvatar);
    await store.setBool("ChallengeStatus", true);
  }

  /** What `saveLatestChallengeLesson` has kept. */
  async latestChallengeLesson(): Promise<string | undefined> {
    return (await learnerStore()).getString("LatestChallengeLesson");
  }

  /** The learner has left her challenge. */
  async endChallenge(): Promise<void> {
    await (await learnerStore()).setBool("ChallengeStatus", false);
  }
}
