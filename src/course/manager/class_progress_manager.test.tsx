import { beforeEach, expect, test } from "vitest";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { Preferences } from "@/toolkit/preferences";
import { startPhone } from "../../../demo/phone/phone";

const progress = ClassProgressManager.instance;

beforeEach(async () => {
  await (await startPhone({ frame: false })).reset();
  (await Preferences.instance()).clear();
});

test("a damaged place in a lesson counts as none", async () => {
  const store = await Preferences.instance();
  await store.setString("lesson_progress_0_1101", '{"video_id":');
  expect(await progress.getLessonProgress("1101")).toBeUndefined();
});

test("lessons that are opened at the same moment are both among those being studied", async () => {
  await progress.addCurrentStudyLesson("3");
  await Promise.all(["1", "2", "3"].map((id) => progress.addCurrentStudyLesson(id)));
  expect(await progress.getCurrentStudyLessons()).toEqual(["3", "2", "1"]);
});
