import { beforeEach, expect, test } from "vitest";
import { learnerStore, nobody, setLearner } from "@/common/util/learner";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { Preferences } from "@/toolkit/preferences";
import { startPhone } from "../../../demo/phone/phone";

const progress = ClassProgressManager.instance;

beforeEach(async () => {
  await (await startPhone({ frame: false })).reset();
  (await Preferences.instance()).clear();
  setLearner(nobody);
});

test("a damaged place in a lesson counts as none", async () => {
  await (await learnerStore()).setString("lesson_progress_1101", '{"video_id":');
  expect(await progress.getLessonProgress("1101")).toBeUndefined();
});

test("lessons that are opened at the same moment are both among those being studied", async () => {
  await progress.addCurrentStudyLesson("3");
  await Promise.all(["1", "2", "3"].map((id) => progress.addCurrentStudyLesson(id)));
  expect(await progress.getCurrentStudyLessons()).toEqual(["3", "2", "1"]);
});
