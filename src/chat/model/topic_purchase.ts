import { findLesson } from "@/course/util/find_lesson";

/** Whether the lesson must still be bought; also true when that cannot be found out. */
export async function needsPurchase(lessonId: string): Promise<boolean> {
  const known = await findLesson(lessonId);
  return !known || !(known.lesson.free || known.course.hasBought);
}
