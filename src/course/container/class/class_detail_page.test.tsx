import { beforeEach, expect, test, vi } from "vitest";
import { reachabilityChannel } from "@/channels/reachability";
import { videoPlayerChannel } from "@/channels/video_player";
import { showGeneralDialog } from "@/common/component/common_dialog";
import { LessonInteractType } from "@/common/model/lesson_types";
import { NetworkStatus } from "@/common/plugin/reachability_plugin";
import { signIn } from "@/common/testing_learner";
import { routeObserver } from "@/common/util/global_route_aware";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { VideoPosition } from "@/course/model/video";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { PageRoute } from "@/toolkit/route";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

const progress = ClassProgressManager.instance;
let phone: Phone;
let screen: HTMLElement;

const text = () => screen.textContent;
const soon = () => expect.poll(text);

function open(lessonId: string): void {
  const page = pages.ClassDetailPage({ lessonId, enterFrom: "home" });
  void openPage(page, { routeName: "/ClassDetailPage", mayRepeat: true });
}

async function tap(name: string): Promise<void> {
  await expect.poll(() => buttonOf(screen, name)).toBeTruthy();
  buttonOf(screen, name).click();
}

function canBeTouched(name: string): boolean {
  const button = buttonOf(screen, name);
  const { left, top, width, height } = button.getBoundingClientRect();
  return button.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}

beforeEach(async () => {
  vi.restoreAllMocks();
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  phone.answer("platform", "permissionStatus", "granted");
  await signIn();
  ({ screen } = await showHome([routeObserver]));
});

test("a lesson goes on where it was left, has a sentence read, and ends with its challenge", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip2", begin_ms: 7000 });
  await progress.recordLessonProgress("1101", position);
  open("1101");
  await soon().toContain("3/3");
  const asked = (wanted: string) => phone.requests.filter(({ path }) => path === wanted);
  const readings = () => asked("/qz_course/v1/audio").length;
  await expect.poll(readings, { timeout: 30_000 }).toBeGreaterThan(0);
  await soon().toContain("挑战赢红包");
  expect(asked("/qz_course/v1/end_class")).toHaveLength(1);
  expect(await progress.getCurrentStudyLessons()).toEqual(["1101"]);
  expect(await progress.getCourseProgress("11")).toBe("1101");
});

test("a challenge that did not come without a network comes by the play button", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip2", begin_ms: 7000 });
  await progress.recordLessonProgress("1101", position);
  open("1101");
  await soon().toContain("3/3");
  const reconnect = phone.answer(
    reachabilityChannel.name,
    "currentReachabilityStatus",
    NetworkStatus.notReachable,
  );
  await expect.poll(text, { timeout: 30_000 }).toContain("网络不给力");
  await expect.poll(() => canBeTouched("播放")).toBe(true);
  reconnect();
  await tap("播放");
  await soon().toContain("挑战赢红包");
});

test("who leaves a lesson just as its challenge comes finds the page below it again", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip2", begin_ms: 7000 });
  await progress.recordLessonProgress("1101", position);
  const { navigator } = homeKey.context!;
  const names = () => navigator.routes.map(({ name }) => name);
  void navigator.push(new PageRoute({ name: "course", builder: () => "course" }));
  open("1101");
  await soon().toContain("3/3");
  // The challenge is upright: the lesson turns the phone for it.
  phone.answer("platform", "setOrientation", () => {
    if (names().at(-1) === "/ClassDetailPage") navigator.pop();
  });
  await expect.poll(names, { timeout: 30_000 }).toContain("/DuetChallengePage");
  expect(names()).toEqual(["/", "course", "/DuetChallengePage"]);
});

test("a challenge takes the place of its lesson, also when a dialog lies over that", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip2", begin_ms: 7000 });
  await progress.recordLessonProgress("1101", position);
  const { navigator } = homeKey.context!;
  const names = () => navigator.routes.map(({ name }) => name);
  open("1101");
  await soon().toContain("3/3");
  const answerAgain = phone.answer("platform", "setOrientation", () => {
    answerAgain();
    void showGeneralDialog({ title: "有新朋友", buttonsText: ["知道了"] });
  });
  await expect.poll(names, { timeout: 30_000 }).toContain("/DuetChallengePage");
  expect(names()).toEqual(["/", "/DuetChallengePage"]);
});

test("the learner moves between the sentences, and leaves", async () => {
  phone.answer("com.qz.mirelo/screen_record_method", "isScreenRecording", true);
  const isIOS = vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  open("1101");
  await soon().toContain("1/3");
  isIOS.mockRestore();
  await expect.poll(() => canBeTouched("返回") && canBeTouched("暂停")).toBe(true);
  await tap("上一句");
  await soon().toContain("前面没有了");
  await tap("句子列表");
  await soon().toContain("句子选择");
  await expect.poll(isSilent).toBe(true);
  await tap("关闭");
  await expect.poll(isSilent).toBe(false);
  await tap("句子列表");
  const last = "Excuse me, where is the boarding gate?请问登机口在哪里？";
  await expect.poll(() => canBeTouched(last)).toBe(true);
  await tap(last);
  await expect.poll(() => buttonOf(screen, "暂停")).toBeTruthy();
  await tap("下一句");
  await soon().toContain("后面没有了");
  await tap("返回");
  await expect.poll(text).not.toContain("3/3");
  expect((await progress.getLessonProgress("1101"))?.videoId).toBe("clip2");
});

test("a lesson that brings nothing to play says so", async () => {
  const lesson = { lesson_id: "1101", lesson_data: { course_id: "11", lesson_root_id: "a" } };
  phone.respond("GET /qz_course/v1/class", { body: { code: 0, data: lesson } });
  open("1101");
  await expect.poll(text).toContain("网络不可用");
});

test("a lesson that was closed before it came is not the one to go on with", async () => {
  const release = phone.hold("GET /qz_course/v1/class");
  open("1201");
  await tap("关闭");
  await soon().toBe("home");
  release();
  await wait(200);
  expect(await progress.latestChallengeLesson()).toBeUndefined();
});

test("without a network there is a way to try again", async () => {
  phone.respond("GET /qz_course/v1/class", { status: 500 });
  open("1101");
  await soon().toContain("网络不可用");
  phone.responses.delete("GET /qz_course/v1/class");
  await tap("网络不可用，点击屏幕重试");
  await expect.poll(text).toContain("1/3");
});

test("a lesson whose request got lost comes by itself", async () => {
  let tries = 0;
  const seen = new Completer();
  phone.respond("GET /qz_course/v1/class", async (_, real) => {
    if (++tries === 1) return { status: 504 };
    await seen.promise;
    return real();
  });
  open("1101");
  await soon().toContain("网络不可用");
  seen.complete();
  await expect.poll(text).toContain("1/3");
});

const { normal, enhanced, feedback } = LessonInteractType;
const films = () => [...phone.surfaces.textures.values()] as HTMLVideoElement[];
const isSilent = () => films().every(({ paused }) => paused);

/** Two sentences; the first one's clip is about to reach the learner's turn. */
async function openAtTurn(
  interact_type: LessonInteractType,
  { level = 1, status = 0, turn = 7900 } = {},
) {
  const clip = (vid: string, English: string, start: number, next: object) => ({
    vid,
    subtitle: [{ English, Chinese: "", start, end: start + 500, countdown: 500 }],
    follow_slice: { begin_ms: Math.max(start - 1400, 0) },
    good_branches: next,
    normal_branches: next,
    bad_branches: next,
  });
  const lesson_data = {
    interact_type,
    interact_type_challenge: 2,
    course_id: "11",
    lesson_root_id: "a",
    lesson_videos: {
      a: clip("lesson-hello", "First line", turn, { "-1": ["b"] }),
      b: clip("lesson-coffee", "Second line", 300, {}),
    },
    text_videos: ["a", "b"],
  };
  const lesson = { lesson_id: "1101", status, expr: 3600, lesson_data };
  phone.respond("GET /qz_course/v1/class", { body: { code: 0, data: lesson } });
  const started = vi.spyOn(RecorderPlugin.instance, "startSentenceRecording").mockReturnValue();
  const position = VideoPosition.fromMap({ video_id: "a", begin_ms: turn - 700 });
  await progress.recordLessonProgress("1101", position);
  open("1101");
  await soon().toContain("First line");
  /** The learner's turn, which she takes as well as she can. */
  return async () => {
    await expect.poll(() => started.mock.lastCall).toBeTruthy();
    const [{ onResult }] = started.mock.lastCall!;
    started.mockClear();
    onResult?.({ score: 50, level, badWords: undefined, audioId: "1" });
  };
}

test.each([
  ["a good reading where others may choose", feedback, { level: 1 }],
  ["a bad reading that has no answer", enhanced, { level: 3 }],
  ["a reading in a lesson that was finished before", normal, { status: 2 }],
])("%s leads on to the next sentence", async (_name, kind, options) => {
  const read = await openAtTurn(kind, options);
  await read();
  await expect.poll(text).toContain("Second line");
});

test("after a weak reading the learner listens again, reads again and goes on to the end", async () => {
  const read = await openAtTurn(feedback, { level: 3 });
  await read();
  await tap("重听");
  await expect.poll(isSilent).toBe(false);
  await expect.poll(isSilent).toBe(true);
  await tap("再读一次");
  await read();
  await tap("下一句");
  await soon().toContain("Second line");
  await read();
  await tap("继续");
  await soon().toContain("恭喜你完成了课程学习");
});

test("who leaves the app while reading hears nothing, and goes on after coming back", async () => {
  await platform.start(async () => false);
  await openAtTurn(normal);
  phone.lifecycle("inactive");
  phone.lifecycle("paused");
  await expect.poll(isSilent).toBe(true);
  await wait(1500);
  expect(isSilent()).toBe(true);
  expect(text()).not.toContain("Second line");
  phone.lifecycle("resumed");
  await soon().toContain("Second line");
});

test.each([
  [
    "leaves the app",
    () => {
      phone.lifecycle("inactive");
      phone.lifecycle("paused");
      return () => phone.lifecycle("resumed");
    },
  ],
  [
    "sees another page",
    () => {
      const route = new PageRoute({ builder: () => "another page" });
      void homeKey.context?.navigator.push(route);
      return () => route.close();
    },
  ],
])("a lesson that comes while its learner %s waits for her", async (_, leave) => {
  await platform.start(async () => false);
  const release = phone.hold("GET /qz_course/v1/class");
  open("1101");
  await expect.poll(() => screen.querySelector("[aria-label=加载中]")).toBeTruthy();
  // Until the page is in place.
  await wait(500);
  const comeBack = leave();
  release();
  await soon().toContain("1/3");
  await wait(1500);
  expect(films()).toHaveLength(1);
  expect(isSilent()).toBe(true);
  comeBack();
  await expect.poll(isSilent).toBe(false);
});

test("a clip that the network fails is played once there is one again", async () => {
  const read = await openAtTurn(normal);
  phone.network("none");
  await read();
  await soon().toContain("50分");
  await wait(1000);
  expect(text()).not.toContain("Second line");
  phone.network("wifi");
  await soon().toContain("Second line");
});

test("who reads well, but has stopped the film meanwhile, can go on", async () => {
  const read = await openAtTurn(feedback, { turn: 2000 });
  phone.network("mobile");
  await tap("暂停播放");
  await read();
  phone.network("wifi");
  await expect.poll(() => canBeTouched("播放")).toBe(true);
  await tap("播放");
  await soon().toContain("Second line");
});

test("when the phone cannot jump back in a clip, the lesson goes on from where it is", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip0", begin_ms: 3000 });
  await progress.recordLessonProgress("1101", position);
  open("1101");
  // Each of them shows for a second only.
  await soon().toMatch(/00:0[3-9]/);
  phone.answer(videoPlayerChannel.name, "seekTo", () => Promise.reject(new Error("no")));
  screen.querySelector<HTMLElement>("[aria-label=从句子开始]")?.click();
  await expect.poll(text).toMatch(/00:0[5-9]/);
});

test("a film that was paused goes on, though its bar is drawn to the very end", async () => {
  open("1102");
  await soon().toMatch(/00:0[2-9]/);
  await tap("暂停");
  await expect.poll(isSilent).toBe(true);
  const bar = screen.querySelector<HTMLInputElement>("[aria-label=播放进度]")!;
  bar.value = "100";
  bar.dispatchEvent(new Event("input", { bubbles: true }));
  bar.dispatchEvent(new Event("change"));
  await expect.poll(isSilent).toBe(false);
});

test("a film that has ended offers the next lesson, or starts again", async () => {
  const position = VideoPosition.fromMap({ video_id: "clip0", begin_ms: 8000 });
  await progress.recordLessonProgress("1102", position);
  open("1102");
  await soon().toContain("恭喜你完成了课程学习");
  expect((await progress.getLessonProgress("1102"))?.beginMs).toBe(0);
  await tap("重新上课");
  await expect.poll(text).not.toContain("恭喜你完成了课程学习");
  await expect.poll(isSilent).toBe(false);
});

test("a landscape lesson turns the screen back, also when the next one cannot be had", async () => {
  open("1206");
  await soon().toContain("英国人爱说的话");
  phone.respond("GET /qz_course/v1/class", { status: 500 });
  await tap("课程列表");
  await tap("聊聊天气");
  await soon().toContain("网络不可用");
  const directions = () =>
    phone.calls
      .filter(({ method }) => method === "setOrientation")
      .map(({ args }) => (args as { orientation: string }).orientation);
  expect(directions().at(-1)).toBe("landscapeLeft");
  await tap("关闭");
  await expect.poll(() => directions().at(-1)).toBe("portraitUp");
});

test("what lies over a landscape lesson leaves it so, and a challenge in its place is upright", async () => {
  const turn = () => {
    const { args } = phone.calls.findLast(({ method }) => method === "setOrientation") ?? {};
    return (args as { orientation: string }).orientation;
  };
  open("1206");
  await soon().toContain("英国人爱说的话");
  const hold = phone.respond("GET /qz_course/v1/class", () => new Promise<never>(() => {}));
  open("1201");
  await tap("关闭");
  await expect.poll(() => buttonOf(screen, "课程列表")).toBeTruthy();
  await wait(500);
  expect(turn()).toBe("landscapeLeft");
  hold();
  const page = pages.DuetChallengePage({ lessonId: "1201", intentChallenge: true });
  void openPage(page, { replace: true });
  await expect.poll(turn).toBe("portraitUp");
});

test("after a purchase the learner goes on to a paid lesson", async () => {
  open("1301");
  await soon().toContain("1/3");
  const data = ["13"];
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data });
  await tap("更多");
  await tap("课程列表");
  await tap("下班后的闲聊");
  await soon().toContain("课程制作中，即将上线");
  await tap("返回");
  await tap("下节课");
  await soon().toContain("商务礼仪");
  await expect.poll(text).not.toContain("1/3");
});
