import { beforeEach, expect, test } from "vitest";
import { videoUploadChannel, videoUploadEvents } from "@/channels/video_upload";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { type UploadAttempt, VideoUploadManager } from "@/course/manager/video_upload_manager";
import { fetchLatestChallenge } from "@/course/util/challenge_api";
import { basename } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const lesson = "1201";
let phone: Phone;
let uploads: VideoUploadManager;
let sent: string[] = [];

/** A phone that uploads at once, and keeps films under the lesson. */
function serveUploads(): void {
  const answer = (method: string, reply: (args: { path: string }) => unknown) =>
    phone.answer(videoUploadChannel.name, method, (args) => reply(args as { path: string }));
  answer("uploadVideo", ({ path }) => {
    sent.push(path);
    const vid = `id-${basename(path)}`;
    setTimeout(() => phone.emit(videoUploadEvents, { event: "uploadDone", path, vid }));
  });
  answer("stopUpload", () => {});
  answer("moveVideo4Upload", () => {});
  answer("getVideosByLesson", () => ["a", "b", "c"].map((name) => `/kept/${name}`));
}

const signIn = (number: string) =>
  UserAccountManager.instance.loginWithAuthCode("+86", number, "1234", "test");

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  sent = [];
  serveUploads();
  uploads = VideoUploadManager.instance;
  await signIn("13800138000");
});

function record(): UploadAttempt {
  const attempt = uploads.open(lesson, 3);
  for (const name of ["a", "b", "c"]) uploads.addVideo(attempt, `/new/${name}`);
  return attempt;
}

const finish = (attempt: UploadAttempt) =>
  uploads.postResult(attempt, {
    lesson_id: lesson,
    use_subtitle: 0,
    status: 0,
    score: 95,
    vids: [],
  });

const postedFilms = () =>
  phone.requests.filter(({ path }) => path === "/qz_course/v2/challenge_vids");

test("the films of a finished dialogue arrive once each, and are the learner's replay", async () => {
  await finish(record());
  await expect.poll(postedFilms).toHaveLength(1);
  expect(sent).toEqual(["/kept/a", "/kept/b", "/kept/c"]);
  expect((await fetchLatestChallenge(lesson))?.videos).toEqual(["id-a", "id-b", "id-c"]);
  await expect
    .poll(async () => (await Preferences.instance()).getStringList("upload_lessons"))
    .toEqual([]);
});

test("a dialogue that was given up sends nothing", async () => {
  uploads.drop(record());
  await finish(record());
  await expect.poll(postedFilms).toHaveLength(1);
  expect(sent).toHaveLength(3);
});

test("films wait for the learner who recorded them", async () => {
  phone.answer(videoUploadChannel.name, "uploadVideo", ({ path }: { path: string }) => {
    sent.push(path);
  });
  await finish(record());
  await expect.poll(() => sent).toEqual(["/kept/a"]);
  await UserAccountManager.instance.logout();
  serveUploads();
  await signIn("13900139000");
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(sent).toEqual(["/kept/a"]);
  await UserAccountManager.instance.logout();
  await signIn("13800138000");
  await expect.poll(postedFilms).toHaveLength(1);
});

test("two learners of one phone both keep their films of a lesson", async () => {
  phone.answer(videoUploadChannel.name, "uploadVideo", ({ path }: { path: string }) => {
    sent.push(path);
  });
  const saved = async () => (await Preferences.instance()).getStringList("upload_lessons");
  await finish(record());
  await expect.poll(() => sent).toEqual(["/kept/a"]);
  await UserAccountManager.instance.logout();
  await signIn("13900139000");
  await finish(record());
  await expect.poll(() => sent).toEqual(["/kept/a", "/kept/a"]);
  expect(await saved()).toHaveLength(2);
  await UserAccountManager.instance.logout();
  serveUploads();
  await signIn("13800138000");
  await expect.poll(postedFilms).toHaveLength(1);
  await UserAccountManager.instance.logout();
  await signIn("13900139000");
  await expect.poll(postedFilms).toHaveLength(2);
  await expect.poll(saved).toEqual([]);
});

test("a result that did not reach the service is posted after the next start, films and all", async () => {
  phone.network("none");
  const attempt = record();
  await expect(finish(attempt)).rejects.toThrow("网络请求错误");
  uploads.drop(attempt);
  phone.network("wifi");
  uploads.checkChallengeDelay();
  await expect.poll(postedFilms, { timeout: 15_000 }).toHaveLength(1);
  expect(sent).toEqual(["/new/a", "/new/b", "/new/c"]);
}, 20_000);
