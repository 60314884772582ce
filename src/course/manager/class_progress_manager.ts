import { UserAccountManager } from "@/common/manager/user_account_manager";
import { VideoPosition } from "@/course/model/video";
import { parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";

type Id = string | undefined;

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
    const text = await read((store) => store.getString(keyOf("lesson_progress", lessonId)));
    try {
      return text === undefined ? undefined : VideoPosition.fromMap(parseJson(text));
    } catch {
      return undefined;
    }
  }

  async recordLessonProgress(lessonId: Id, position: VideoPosition): Promise<void> {
    if (!lessonId || position.videoId === undefined || position.beginMs === undefined) return;
    const text = JSON.stringify(position.toMap());
    await (await Preferences.instance()).setString(keyOf("lesson_progress", lessonId), text);
  }

  /** The lesson of a course that was opened last. */
  async getCourseProgress(courseId: Id): Promise<string | undefined> {
    if (courseId === undefined) return undefined;
    return read((store) => store.getString(keyOf("course_progress", courseId)));
  }

  async recordCourseProgress(courseId: Id, lessonId: Id): Promise<void> {
    if (!courseId || !lessonId) return;
    await (await Preferences.instance()).setString(keyOf("course_progress", courseId), lessonId);
  }

  /** Whether the learner has been in a lesson before. */
  async getAttendLessonRecord(lessonId: Id): Promise<boolean> {
    return (await read((store) => store.getBool(keyOf("attend_lesson_record", lessonId)))) ?? false;
  }

  async recordAttendLesson(lessonId: Id): Promise<void> {
    if (!lessonId) return;
    await (await Preferences.instance()).setBool(keyOf("attend_lesson_record", lessonId), true);
  }

  /** The lessons that were opened, the latest first. */
  async getCurrentStudyLessons(): Promise<string[]> {
    return (await read((store) => store.getStringList(keyOf("current_study_lesson")))) ?? [];
  }

  async addCurrentStudyLesson(lessonId: Id): Promise<void> {
    if (!lessonId) return;
    const store = await Preferences.instance();
    const key = keyOf("current_study_lesson");
    // From here on in one go: another lesson may be opened at the same moment.
    const others = (store.getStringList(key) ?? []).filter((each) => each !== lessonId);
    await store.setStringList(key, [lessonId, ...others]);
  }

  /** In which part of a lesson the learner was last. */
  async recordLessonProgressStatus(lessonId: Id, status: LessonProgressStatus): Promise<void> {
    if (!lessonId) return;
    await (await Preferences.instance()).setInt(keyOf("lesson_status", lessonId), status);
  }

  /** What a learner who asks for a challenge goes on with. */
  async saveLatestChallengeLesson(lessonId: string, teacherAvatar: string): Promise<void> {
    if (!lessonId) return;
    const store = await Preferences.instance();
    await store.setString("LatestChallengeLesson", lessonId);
    await store.setString("LatestChallengeTeacher", teacherAvatar);
    await store.setBool("ChallengeStatus", true);
  }

  /** The learner has left her challenge. */
  async endChallenge(): Promise<void> {
    await (await Preferences.instance()).setBool("ChallengeStatus", false);
  }
}

async function read<T>(ask: (store: Preferences) => T): Promise<T> {
  return ask(await Preferences.instance());
}

/** Each learner on this phone has records of their own. */
function keyOf(record: string, ...ids: Id[]): string {
  return [record, UserAccountManager.instance.user?.userId ?? "0", ...ids].join("_");
}
