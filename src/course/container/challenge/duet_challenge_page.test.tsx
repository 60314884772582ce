import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { type DuetRecordEvent, duetRecordChannel, duetRecordEvents } from "@/channels/duet_record";
import { videoUploadChannel, videoUploadEvents } from "@/channels/video_upload";
import { QZToast } from "@/common/component/toast";
import { ConfigManager } from "@/common/manager/config_manager";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { pageRouteObserver } from "@/common/util/global_route_aware";
import { nobody, setLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import { VideoUploadManager } from "@/course/manager/video_upload_manager";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { basename, files } from "@/toolkit/files";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { PageRoute } from "@/toolkit/route";
import { SoundPlayer } from "@/toolkit/sound";
import type { TestApp } from "@/toolkit/testing";
import type { AppRequest } from "../../../../demo/phone/http";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

type Recording = Parameters<RecorderPlugin["startSentenceRecording"]>[0];

const { excellent, bad } = RecordSentenceLevel;
let phone: Phone;
let app: TestApp;
/** What the app has the recorder do, clips by their names. */
let commands: string[] = [];
let films = 0;
/** What the phone has no room for the next time. */
const refused = new Set<string>();
let recording: Recording | undefined;

const tell = (event: DuetRecordEvent) => phone.emit(duetRecordEvents, event);
const text = () => app.screen.textContent;
const lastCommand = () => expect.poll(() => commands.at(-1));

/** A recorder that is ready at once; the tests say when a clip has ended. */
function serveRecorder(): void {
  const take = { event: "copyDone", videoPath: "/take", audioPath: "/take" } as const;
  const replies: Partial<Record<string, () => DuetRecordEvent>> = {
    initDuetView: () => ({ event: "recorderInited" }),
    changeResource: () => ({ event: "recorderInited" }),
    copyVideoAndAudio: () => take,
    mergeResource: () => ({ event: "compileDone", path: `/film${++films}` }),
  };
  const methods = ["startRecord", "stopRecord", "previewVideo", "clearCache", "dispose"];
  for (const method of [...Object.keys(replies), "clearVideoFragment", "stopPreview", ...methods]) {
    phone.answer(duetRecordChannel.name, method, (args) => {
      if (refused.delete(method)) throw new Error("disk full");
      const { videoPath = "" } = args as { videoPath?: string };
      const isClip = method === "changeResource" || method === "initDuetView";
      commands.push(isClip ? basename(videoPath) : method);
      const event = replies[method]?.();
      if (event) setTimeout(() => tell(event));
    });
  }
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  setLearner(nobody);
  phone.answer("platform", "permissionStatus", "granted");
  // Under a toast the page closes without a question.
  QZToast.dismissHud();
  commands = [];
  recording = undefined;
  serveRecorder();
  // The signal that the learner's turn has come ends at once.
  vi.spyOn(SoundPlayer.prototype, "play").mockRejectedValue(new Error("silent"));
  vi.spyOn(DuetCountDownMask.prototype, "startCountDown").mockResolvedValue();
  vi.spyOn(RecorderPlugin.instance, "startSentenceRecording").mockImplementation((started) => {
    recording = started;
  });
  app = await showHome([pageRouteObserver]);
  await platform.start(() => app.navigator.maybePop());
});

async function open(): Promise<void> {
  const page = pages.DuetChallengePage({ lessonId: "1201", intentChallenge: true });
  void openPage(page, { routeName: "/DuetChallengePage", mayRepeat: true });
  await expect.poll(() => commands).toContain("opening.mp4");
  await expect.poll(text).toContain("挑战赢红包");
}

async function start(): Promise<void> {
  await open();
  buttonOf(app.screen, "挑战赢红包").click();
  await lastCommand().toBe("startRecord");
}

/** The teacher has spoken; `next` is the clip after hers. */
async function endClip(next: string): Promise<void> {
  tell({ event: "recordDone" });
  await expect.poll(() => commands).toContain(next);
}

/** The learner's line, as soon as she may speak. */
async function read(level: RecordSentenceLevel, score: number): Promise<void> {
  await expect.poll(() => recording).toBeTruthy();
  const { onResult } = recording!;
  recording = undefined;
  DuetRecordPlugin.instance.isRecording = false;
  onResult?.({ level, score, badWords: undefined, audioId: undefined });
}

async function playToLastLine(): Promise<void> {
  await endClip("first.mp4");
  await read(excellent, 80);
  await expect.poll(() => commands).toContain("answer.mp4");
  await lastCommand().toBe("startRecord");
  await endClip("second.mp4");
}

async function playAll(): Promise<void> {
  await playToLastLine();
  await read(excellent, 91);
  await expect.poll(() => commands).toContain("end.mp4");
  await lastCommand().toBe("startRecord");
  tell({ event: "recordDone" });
}

async function failAtEnd(): Promise<void> {
  await start();
  await playToLastLine();
  await read(bad, 10);
  await lastCommand().toBe("previewVideo");
  tell({ event: "previewDone" });
}

const results = () => phone.requests.filter(({ path }) => path === "/qz_course/v2/end_challenge");

test("who says her lines well gets the mean of her scores, red packets and her film", async () => {
  await start();
  await playAll();
  await expect.poll(text).toContain("86分");
  expect(results().map(({ body }) => body)).toMatchObject([{ status: 0, score: 86 }]);
  buttonOf(app.screen, "拆红包").click();
  await expect.poll(text).toContain("复制链接");
  await expect.poll(() => commands.at(-1)).toBe("dispose");
});

test("a phone without room costs the learner films, not her dialogue", async () => {
  await start();
  refused.add("copyVideoAndAudio");
  await endClip("first.mp4");
  await expect.poll(() => document.body.textContent).toContain("手机存储空间不足");
  refused.add("mergeResource");
  await read(excellent, 80);
  await expect.poll(() => commands).toContain("answer.mp4");
  await lastCommand().toBe("startRecord");
  await endClip("second.mp4");
  await read(excellent, 91);
  await expect.poll(() => commands).toContain("end.mp4");
  await lastCommand().toBe("startRecord");
  tell({ event: "recordDone" });
  await expect.poll(text).toContain("86分");
  const sent = () => phone.calls.filter(({ method }) => method === "uploadVideo");
  await expect.poll(sent).not.toEqual([]);
});

test("a film that never comes keeps nobody from her result", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  await start();
  phone.answer(duetRecordChannel.name, "mergeResource", () => {});
  await playAll();
  await expect.poll(() => document.querySelector("[role=progressbar]")).toBeTruthy();
  await vi.advanceTimersByTimeAsync(10_000);
  await expect.poll(text).toContain("86分");
});

test("who leaves while her films are being made keeps her result and all of them", async () => {
  phone.answer(videoUploadChannel.name, "uploadVideo", ({ path }: { path: string }) => {
    const event = { event: "uploadDone", path, vid: basename(path) } as const;
    setTimeout(() => phone.emit(videoUploadEvents, event));
  });
  await start();
  phone.answer(duetRecordChannel.name, "mergeResource", () => {});
  await playAll();
  await expect.poll(() => document.querySelector("[role=progressbar]")).toBeTruthy();
  void phone.back();
  await expect.poll(text).toContain("重新挑战");
  buttonOf(app.screen, "退出").click();
  await expect.poll(text).toBe("home");
  // Who closes the app now has her result all the same.
  await expect
    .poll(() => results().map(({ body }) => body))
    .toMatchObject([{ status: 0, score: 86 }]);
  const vids = ["a", "b", "c", "d", "e"];
  for (const path of vids) tell({ event: "compileDone", path: `/${path}` });
  const sent = () => phone.requests.find(({ path }) => path === "/qz_course/v2/challenge_vids");
  await expect.poll(() => sent()?.body).toMatchObject({ vids });
});

test("an app that ends while the films are being made posts the result at its next start", async () => {
  await start();
  phone.answer(duetRecordChannel.name, "mergeResource", () => {});
  await playAll();
  await expect.poll(() => document.querySelector("[role=progressbar]")).toBeTruthy();
  expect(results()).toEqual([]);
  setLearner("1");
  setLearner(nobody);
  await VideoUploadManager.instance.restore();
  await expect
    .poll(() => results().map(({ body }) => body))
    .toMatchObject([{ status: 0, score: 86 }]);
});

test("a bad line brings a comment and another try, the next one the end", async () => {
  await start();
  await endClip("first.mp4");
  await read(bad, 20);
  await lastCommand().toBe("previewVideo");
  expect(commands).toContain("again.mp4");
  tell({ event: "previewDone" });
  await read(excellent, 80);
  await lastCommand().toBe("startRecord");
  await endClip("second.mp4");
  await read(bad, 10);
  await lastCommand().toBe("previewVideo");
  tell({ event: "previewDone" });
  await expect.poll(text).toContain("挑战失败：10分");
  expect(results().map(({ body }) => body)).toMatchObject([{ status: 1 }]);
  commands = [];
  buttonOf(app.screen, "挑战赢红包").click();
  await lastCommand().toBe("startRecord");
  expect(commands).toContain("opening.mp4");
});

test("a pause between two lines costs none of them", async () => {
  await start();
  const pause = () => phone.lifecycle("inactive");
  phone.answer(duetRecordChannel.name, "changeResource", () => {
    commands.push("loading");
    pause();
    setTimeout(() => tell({ event: "recorderInited" }), 50);
  });
  tell({ event: "recordDone" });
  await lastCommand().toBe("loading");
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(recording).toBeUndefined();
  phone.lifecycle("resumed");
  await expect.poll(() => recording?.subtitle.english).toBe("Can I have a latte, please?");
  expect(commands).not.toContain("clearVideoFragment");
});

test("who comes back to a paused scene and goes on at once may say her line", async () => {
  await start();
  phone.answer(duetRecordChannel.name, "changeResource", () => {
    commands.push("loading");
    setTimeout(() => tell({ event: "recorderInited" }), 50);
  });
  tell({ event: "recordDone" });
  await lastCommand().toBe("loading");
  buttonOf(app.screen, "暂停").click();
  await expect.poll(() => app.screen.querySelector("[aria-label=继续]")).toBeTruthy();
  await new Promise((resolve) => setTimeout(resolve, 200));
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  buttonOf(app.screen, "继续").click();
  await expect.poll(() => recording).toBeTruthy();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(commands).not.toContain("clearVideoFragment");
});

test("who looks away in the middle of a line reads no score of the line before", async () => {
  await start();
  await playToLastLine();
  await expect.poll(() => recording?.subtitle.english).toBe("No, thank you. That's all.");
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  await lastCommand().toBe("previewVideo");
  tell({ event: "previewDone" });
  await expect.poll(text).toContain("挑战失败：0分");
});

test("nobody is filmed under another page, and the scene goes on afterwards", async () => {
  await start();
  void app.navigator.push(new PageRoute({ builder: () => "another page" }));
  await lastCommand().toBe("stopRecord");
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(commands.at(-1)).toBe("stopRecord");
  await phone.back();
  await lastCommand().toBe("startRecord");
});

test("the scene waits under the question whether to leave, also when she looks away", async () => {
  await start();
  await endClip("first.mp4");
  await read(excellent, 80);
  await expect.poll(() => commands).toContain("answer.mp4");
  await lastCommand().toBe("startRecord");
  void phone.back();
  await expect.poll(text).toContain("重新挑战");
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(commands.at(-1)).toBe("stopRecord");
  void phone.back();
  await lastCommand().toBe("startRecord");
});

test("who gives up a dialogue leaves none of her films behind", async () => {
  await start();
  await endClip("first.mp4");
  commands = [];
  void phone.back();
  await expect.poll(text).toContain("重新挑战");
  buttonOf(app.screen, "退出").click();
  await expect.poll(text).toBe("home");
  expect(commands.slice(-2)).toEqual(["clearCache", "dispose"]);
});

test("a result that the service does not answer keeps nobody waiting", async () => {
  phone.respond("POST /qz_course/v2/end_challenge", { status: 500 });
  await start();
  await playAll();
  await expect.poll(() => document.body.textContent).toContain("网络错误");
  await expect.poll(text).toBe("home");
  expect(results().length).toBeGreaterThan(2);
  expect(commands.slice(-2)).not.toContain("clearCache");
});

test("who leaves at once after a tap finds no filters over the next page", async () => {
  await open();
  const asked = new Completer<string>();
  phone.answer("platform", "permissionStatus", () => asked.promise);
  buttonOf(app.screen, "滤镜").click();
  await phone.back();
  asked.complete("granted");
  await expect.poll(text).toBe("home");
  expect(app.navigator.routes).toHaveLength(1);
});

test("who looks away while a failure is being told hears the comment only once", async () => {
  let answer = () => {};
  // A result of the test before may still be on its way.
  const isFailure = ({ body }: AppRequest) => (body as { status: number }).status === 1;
  phone.respond("POST /qz_course/v2/end_challenge", async (request, real) => {
    if (isFailure(request)) await new Promise<void>((resolve) => (answer = resolve));
    return real();
  });
  await failAtEnd();
  await expect.poll(() => results().filter(isFailure)).toHaveLength(1);
  phone.lifecycle("inactive");
  await lastCommand().toBe("stopPreview");
  phone.lifecycle("resumed");
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(commands.at(-1)).toBe("stopPreview");
  answer();
  await expect.poll(text).toContain("挑战失败：10分");
});

test("who has failed and comes back from the class sees herself again", async () => {
  // The rules name the picture that a failure puts in place of hers.
  await ConfigManager.instance.getDownloadChannelConfig("");
  await failAtEnd();
  await expect.poll(text).toContain("挑战失败：10分");
  buttonOf(app.screen, "上课").click();
  await lastCommand().toBe("dispose");
  await phone.back();
  // It stands only over her own picture.
  await expect.poll(text).toContain("英文提示已开启");
});

test("a moment without a network costs neither a line nor the finished dialogue", async () => {
  await start();
  await endClip("first.mp4");
  await expect.poll(() => recording).toBeTruthy();
  await expect.poll(() => files.exists("/temporary/unzip/end.mp4")).toBe(true);
  phone.network("none");
  const { onFailure } = recording!;
  recording = undefined;
  onFailure?.(new Error("no network"));
  await expect.poll(() => document.body.textContent).toContain("等待网络恢复");
  phone.network("wifi");
  await read(excellent, 80);
  await expect.poll(() => commands).toContain("answer.mp4");
  await lastCommand().toBe("startRecord");
  await endClip("second.mp4");
  await read(excellent, 91);
  await expect.poll(() => commands).toContain("end.mp4");
  await lastCommand().toBe("startRecord");
  phone.network("none");
  tell({ event: "recordDone" });
  await expect.poll(() => document.body.textContent).toContain("等待网络恢复");
  phone.network("wifi");
  await expect.poll(text).toContain("86分");
});

test("who looks for a network outside the app reads her line again", async () => {
  await start();
  await playToLastLine();
  await expect.poll(() => recording).toBeTruthy();
  phone.network("none");
  const { onFailure } = recording!;
  recording = undefined;
  onFailure?.(new Error("no network"));
  await expect.poll(() => document.body.textContent).toContain("等待网络恢复");
  phone.lifecycle("inactive");
  phone.lifecycle("resumed");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  phone.network("wifi");
  await expect.poll(() => recording?.subtitle.english).toBe("No, thank you. That's all.");
  expect(commands).not.toContain("failure.mp4");
});

test("two taps start one count-down, and who leaves meanwhile is not filmed", async () => {
  let endCount = () => {};
  const count = vi
    .mocked(DuetCountDownMask.prototype.startCountDown)
    .mockClear()
    .mockReturnValue(new Promise((resolve) => (endCount = resolve)));
  await open();
  buttonOf(app.screen, "挑战赢红包").click();
  buttonOf(app.screen, "挑战赢红包").click();
  await expect.poll(() => count.mock.calls.length).toBe(1);
  await phone.back();
  await expect.poll(text).toBe("home");
  endCount();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(commands).not.toContain("startRecord");
  expect(commands.at(-1)).toBe("dispose");
});
