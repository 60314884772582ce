import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { videoUploadChannel, videoUploadEvents } from "@/channels/video_upload";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { learnerStore } from "@/common/util/learner";
import { type UploadAttempt, VideoUploadManager } from "@/course/manager/video_upload_manager";
import { fetchLatestChallenge } from "@/course/util/challenge_api";
import { basename, files } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const lesson = "1201";
let phone: Phone;
let uploads: VideoUploadManager;
let sent: string[] = [];
/** What the recorder still has of the last dialogue, and what has been moved to safety. */
let recorded: string[] = [];
let moved: string[] = [];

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
  answer("moveVideo4Upload", () => void (moved = recorded));
  answer("getVideosByLesson", () => moved.map((name) => `/kept/${name}`));
}

const account = UserAccountManager.instance;
const signIn = async (number: string) => {
  await account.logout();
  await account.loginWithAuthCode("+86", number, "1234", "test");
  uploads = VideoUploadManager.instance;
  await uploads.restore();
};
const anna = "13800138000";
const bella = "13900139000";

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  sent = [];
  serveUploads();
  await signIn(anna);
});

// What is still on its way would go to the next test's phone, whose failures come in its midst.
afterEach(() => account.logout());

function record(names = ["a", "b", "c"], lessonId = lesson): UploadAttempt {
  const attempt = uploads.open(lessonId);
  recorded = names;
  for (const name of recorded) uploads.addVideo(attempt, `/new/${name}`);
  return attempt;
}

const finish = (attempt: UploadAttempt, score = 95) =>
  uploads.postResult(attempt, {
    lesson_id: attempt.lessonId,
    use_subtitle: 0,
    status: 0,
    score,
    vids: [],
  });

const posted = (path: string) => phone.requests.filter((request) => request.path === path);
const postedFilms = () => posted("/qz_course/v2/challenge_vids");
const postedResults = () => posted("/qz_course/v2/end_challenge");
const replay = async (lessonId = lesson) => (await fetchLatestChallenge(lessonId))?.videos;
const kept = async () =>
  (await learnerStore()).keys().filter((key) => key.startsWith("upload_")).length;

test("the films of a finished dialogue arrive once each, and are the learner's replay", async () => {
  await finish(record());
  await expect.poll(postedFilms).toHaveLength(1);
  expect(sent).toEqual(["/kept/a", "/kept/b", "/kept/c"]);
  await expect.poll(() => replay()).toEqual(["id-a", "id-b", "id-c"]);
  await expect.poll(kept).toBe(0);
});

test("a film goes out once, whatever the phone calls its place and the service its id", async () => {
  phone.answer(videoUploadChannel.name, "uploadVideo", ({ path }: { path: string }) => {
    sent.push(path);
    const event = { event: "uploadDone", path: `/private${path}`, vid: `v1/${basename(path)}` };
    setTimeout(() => phone.emit(videoUploadEvents, event as never));
  });
  await finish(record());
  await expect.poll(() => replay()).toEqual(["v1/a", "v1/b", "v1/c"]);
  expect(sent).toHaveLength(3);
});

test("films go out once each when the leave to upload comes after the result", async () => {
  const release = phone.hold("GET /qz_course/v1/upload_signature");
  await finish(record(["a", "b", "c", "d"]));
  release();
  await expect.poll(() => replay()).toHaveLength(4);
  expect(sent).toEqual(["/kept/a", "/kept/b", "/kept/c", "/kept/d"]);
});

test("films that the service has leave the phone, but not while they may be shown", async () => {
  const paths = ["/kept/a", "/kept/b", "/kept/c"];
  for (const path of paths) await files.writeText(path, "");
  const left = () => files.list("/kept");
  const letGo = uploads.holdFilms(lesson);
  await finish(record());
  await expect.poll(() => replay()).toHaveLength(3);
  // Of a page whose place this one has taken.
  uploads.holdFilms(lesson)();
  await wait(200);
  expect(await left()).toHaveLength(3);
  letGo();
  await expect.poll(left).toEqual([]);
});

test("films that the last run of the app has left stay until they have been sent", async () => {
  await files.writeText("/kept/a", "");
  moved = ["a"];
  const isThere: boolean[] = [];
  phone.answer(videoUploadChannel.name, "uploadVideo", async ({ path }: { path: string }) => {
    isThere.push(await files.exists(path));
    phone.emit(videoUploadEvents, { event: "uploadDone", path, vid: "id-a" });
  });
  const text = JSON.stringify({ lessonId: lesson, films: [{ path: "/kept/a" }], timeStamp: "1" });
  await (await learnerStore()).setString("upload_old", text);
  uploads.noteArrived(lesson);
  uploads.holdFilms(lesson)();
  await expect.poll(() => files.exists("/kept/a")).toBe(false);
  expect(isThere).toEqual([true]);
});

test("films that an earlier version of the app has left are sent on", async () => {
  const outcome = { lesson_id: lesson, use_subtitle: 0, status: 0, score: 95, vids: [] };
  const videos = ["id-a", "/kept/b"];
  const text = JSON.stringify({ lessonId: lesson, videos, total: 2, outcome });
  await (await learnerStore()).setString("upload_old", text);
  await uploads.restore();
  await expect.poll(() => replay()).toEqual(["id-a", "id-b"]);
  expect(sent).toEqual(["/kept/b"]);
});

test("a dialogue that was given up sends nothing", async () => {
  uploads.drop(record());
  await finish(record());
  await expect.poll(postedFilms).toHaveLength(1);
  expect(sent).toHaveLength(3);
});

test("two learners of one phone both have their films of a lesson sent, each when she is here", async () => {
  const hold = phone.answer(
    videoUploadChannel.name,
    "uploadVideo",
    ({ path }: { path: string }) => {
      sent.push(path);
    },
  );
  await finish(record());
  await expect.poll(() => sent).toEqual(["/kept/a"]);
  await signIn(bella);
  expect(await kept()).toBe(0);
  await finish(record());
  await expect.poll(() => sent).toEqual(["/kept/a", "/kept/a"]);
  hold();
  serveUploads();
  await signIn(anna);
  await expect.poll(postedFilms).toHaveLength(1);
  await signIn(bella);
  await expect.poll(postedFilms).toHaveLength(2);
  await expect.poll(kept).toBe(0);
});

test("the red packet shows also when the reply that brings it gets lost", async () => {
  let tries = 0;
  phone.respond("POST /qz_course/v2/end_challenge", async (_, real) => {
    const reply = await real();
    return ++tries === 1 ? { status: 504 } : reply;
  });
  expect((await finish(record()))?.redPackets).toHaveLength(2);
});

test.each([
  ["lost", new Promise<never>(() => {})],
  ["a failure", { status: 504 }],
])("the learner reads what came of it also when one reply is %s", async (_, reply) => {
  phone.delay = 1500;
  onTestFinished(() => void (phone.delay = 0));
  const replies = [reply];
  const route = `GET /qz_course/v2/challenge_share/${lesson}`;
  phone.respond(route, (request, real) => replies.shift() ?? real());
  expect((await finish(record()))?.resultHint).toBeTruthy();
});

test("a result is sent until the service has taken it", async () => {
  let tries = 0;
  phone.respond("POST /qz_course/v2/end_challenge", (_, real) =>
    ++tries < 3 ? { status: 500 } : real(),
  );
  expect(await finish(record())).toMatchObject({ score: 95 });
  expect(tries).toBe(3);
  await expect.poll(postedFilms).toHaveLength(1);
});

test("what one learner has earned waits for her, and is not paid to the next", async () => {
  const stop = phone.respond("POST /qz_course/v2/end_challenge", { status: 500 });
  const result = finish(record());
  await expect.poll(postedResults).not.toEqual([]);
  await signIn(bella);
  const { length } = postedResults();
  stop();
  expect(await result).toBeUndefined();
  expect(postedResults()).toHaveLength(length);
  await signIn(anna);
  await expect.poll(postedFilms).toHaveLength(1);
  expect(postedResults()).toHaveLength(length + 1);
  await expect.poll(kept).toBe(0);
});

test("the films of a result that is answered late outlive the next dialogue", async () => {
  const stop = phone.respond("POST /qz_course/v2/end_challenge", { status: 500 });
  void finish(record());
  await expect.poll(postedResults).not.toEqual([]);
  recorded = [];
  stop();
  await expect.poll(postedFilms).toHaveLength(1);
  expect(sent).toEqual(["/kept/a", "/kept/b", "/kept/c"]);
});

test("a weaker dialogue leaves the films of a better one that still waits for its answer", async () => {
  const stop = phone.respond("POST /qz_course/v2/end_challenge", { status: 500 });
  void finish(record());
  await expect.poll(postedResults).not.toEqual([]);
  const weaker = finish(record(["d", "e", "f"]), 60);
  const scores = () => postedResults().map(({ body }) => (body as { score: number }).score);
  await expect.poll(scores).toContain(60);
  expect(moved).toEqual(["a", "b", "c"]);
  stop();
  await expect.poll(() => replay()).toEqual(["id-a", "id-b", "id-c"]);
  // It is not to end in the next test.
  await weaker;
});

test("a film that could not be sent is sent with the next connection, unless it is lost", async () => {
  let tries = 0;
  phone.answer(videoUploadChannel.name, "uploadVideo", () => void tries++);
  const finishAndFail = async () => {
    const before = tries;
    await finish(record());
    await expect.poll(() => tries).toBe(before + 1);
    phone.emit(videoUploadEvents, { event: "uploadFailed" });
  };
  await finishAndFail();
  await expect.poll(kept).toBe(0);

  await files.writeText("/kept/a", "");
  await finishAndFail();
  serveUploads();
  const signatures = () => posted("/qz_course/v1/upload_signature").length;
  const before = signatures();
  phone.network("mobile");
  await expect.poll(postedFilms).toHaveLength(1);
  // The old one may have run out.
  expect(signatures()).toBe(before + 1);
});

test("films that the service does not take hold up no others", async () => {
  const refuse = vi.fn<() => ScriptedReply>(() => ({ status: 500 }));
  phone.respond("POST /qz_course/v2/challenge_vids", ({ body }, real) =>
    (body as { lesson_id: string }).lesson_id === lesson ? refuse() : real(),
  );
  await finish(record());
  await expect.poll(() => refuse).toHaveBeenCalled();
  await finish(record(["d"], "1202"));
  await expect.poll(() => replay("1202")).toEqual(["id-d"]);
});

test("films outlive the app from the moment on which the service has their result", async () => {
  phone.hold(`GET /qz_course/v2/challenge_share/${lesson}`);
  void finish(record());
  await expect.poll(() => posted(`/qz_course/v2/challenge_share/${lesson}`)).toHaveLength(1);
  expect(sent).toEqual([]);
  await signIn(bella);
  await signIn(anna);
  await expect.poll(postedFilms).toHaveLength(1);
  expect(postedResults()).toHaveLength(1);
  await expect.poll(kept).toBe(0);
});

test("films go on when Wi-Fi gives way to mobile data", async () => {
  await files.writeText("/kept/a", "");
  const begin = vi.fn<() => void>();
  phone.answer(videoUploadChannel.name, "uploadVideo", begin);
  await finish(record());
  await expect.poll(() => begin).toHaveBeenCalled();
  serveUploads();
  const { connections } = ReachabilityPlugin.instance;
  phone.network("mobile");
  await expect.poll(() => ReachabilityPlugin.instance.connections).toBe(connections + 1);
  phone.emit(videoUploadEvents, { event: "uploadFailed" });
  await expect.poll(postedFilms).toHaveLength(1);
});
