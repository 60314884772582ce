import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Preferences } from "@/toolkit/preferences";

/** How far the learner is in lessons, as this phone knows it. */
export class ClassProgressManager {
  static readonly instance = new ClassProgressManager();

  private constructor() {}

  /** The lesson of a course that was opened last. */
  async getCourseProgress(courseId: string | undefined): Promise<string | undefined> {
    if (courseId === undefined) return undefined;
    return (await Preferences.instance()).getString(keyOf("course_progress", courseId));
  }

  /** The lessons that were opened, the latest first. */
  async getCurrentStudyLessons(): Promise<string[]> {
    return (await Preferences.instance()).getStringList(keyOf("current_study_lesson")) ?? [];
  }
}

/** Each learner on this phone has records of their own. */
function keyOf(record: string, ...ids: string[]): string {
  return [record, UserAccountManager.instance.user?.userId ?? "0", ...ids].join("_");
}
