import { beforeEach, expect, test } from "vitest";
import { nobody, setLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { RecentlyLearnCourseWidget } from "@/course/container/recently_learn_course_widget";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { buttonOf } from "@/main/testing_home";
import { Preferences } from "@/toolkit/preferences";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  setLearner(nobody);
});

const comeBack = () => NotificationCenter.instance.postNotificationWithName("enterFirstHierarchy");

test("the lesson opened last shows once there is one, and stays while it cannot be loaded", async () => {
  const { screen } = await showApp(<RecentlyLearnCourseWidget currentTabIndex={0} />);
  const progress = ClassProgressManager.instance;
  await progress.addCurrentStudyLesson("1201");
  comeBack();
  await expect.poll(() => screen.textContent).toContain("最近学习：");
  const first = screen.textContent;
  expect(first).toMatch(/老师：./);

  let asked = false;
  phone.respond("GET /qz_course/v1/class", () => {
    asked = true;
    return { status: 500 };
  });
  await progress.addCurrentStudyLesson("1202");
  comeBack();
  await expect.poll(() => asked).toBe(true);
  expect(screen.textContent).toBe(first);

  (await Preferences.instance()).clear();
  comeBack();
  await expect.poll(() => screen.textContent).toBe("");
});

test("its cross asks for its removal and does not open the lesson", async () => {
  let closed = 0;
  await ClassProgressManager.instance.addCurrentStudyLesson("1201");
  const { screen } = await showApp(
    <RecentlyLearnCourseWidget currentTabIndex={4} onClose={() => closed++} />,
  );
  await expect.poll(() => screen.textContent).toContain("最近学习：");
  buttonOf(screen, "关闭").click();
  expect(closed).toBe(1);
});
