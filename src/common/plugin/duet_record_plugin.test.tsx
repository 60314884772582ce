/*
 * Follows a film from the camera to the upload, across the recorder, the effects and the uploader.
 * Each recording step is a command whose outcome comes as an event, and the next step may start
 * only after that event. The files produced on the way live in the simulated phone, so later steps
 * work on what earlier ones really wrote.
 */
import { beforeEach, expect, test } from "vitest";
import { type DuetRecordEvent, duetRecordChannel } from "@/channels/duet_record";
import type { VideoUploadEvent } from "@/channels/video_upload";
import { DuetEffectPlugin } from "@/common/plugin/duet_effect_plugin";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { VideoUploadPlugin } from "@/common/plugin/video_upload_plugin";
import { basename, files } from "@/toolkit/files";
import { type Phone, startPhone } from "../../../demo/phone/phone";
import { media } from "../../../demo/service/media";

const recorder = DuetRecordPlugin.instance;
const effects = DuetEffectPlugin.instance;
const uploader = VideoUploadPlugin.instance;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

test("whether the host films follows the commands, not their replies", async () => {
  // This reply never settles, so the flag can be true only because the command itself set it.
  phone.answer(duetRecordChannel.name, "startRecord", () => new Promise(() => {}));
  void recorder.callMethodWithParams("startRecord", {});
  expect(recorder.isRecording).toBe(true);
  phone.answer(duetRecordChannel.name, "stopRecord", () => {
    throw { code: "busy" };
  });
  const stopped = recorder.callMethodWithParams("stopRecord", {});
  // Read before the rejection is awaited: a stop that the host refuses still clears the flag.
  expect(recorder.isRecording).toBe(false);
  await expect(stopped).rejects.toMatchObject({ code: "busy" });
});

test("a clip is filmed with the learner to its end, kept for her, and uploaded once", async () => {
  const events: DuetRecordEvent[] = [];
  // Polls until an event of this name has come and answers the latest one, typed by its name.
  // Events are kept, so one that came before the call is found too.
  const happened = async <E extends DuetRecordEvent["event"]>(name: E) => {
    const find = () => events.findLast(({ event }) => event === name);
    await expect.poll(find).toBeTruthy();
    return find() as Extract<DuetRecordEvent, { event: E }>;
  };
  // Listening starts before the first command, so that no event of the sequence is missed.
  const films = recorder.onEventStream.listen((event) => events.push(event));
  const videoPath = "/temporary/unzip/clip.mp4";
  const clip = await fetch(media.get("scene-coffee-opening")!);
  await files.writeBytes(videoPath, new Uint8Array(await clip.arrayBuffer()));

  await recorder.callMethodWithParams("initDuetView", { videoPath, audioPath: "" });
  await happened("recorderInited");
  await recorder.callMethodWithParams("startRecord", {});
  await recorder.callMethodWithParams("stopRecord", {});
  // The film is paused and resumed here; nothing stops it afterwards, so "recordDone" has to come
  // from reaching the end of the clip.
  await recorder.callMethodWithParams("startRecord", {});
  await happened("recordDone");
  await recorder.callMethodWithParams("copyVideoAndAudio", {});
  // The event of the copy step serves as the arguments of the merge.
  await recorder.callMethodWithParams("mergeResource", await happened("copyDone"));
  const { path } = await happened("compileDone");
  films.cancel();

  await uploader.callMethodWithParams("moveVideo4Upload", { lessonId: "12" });
  const waiting = await uploader.callMethodWithParams("getVideosByLesson", { lessonId: "12" });
  expect(waiting?.map(basename)).toEqual([basename(path)]);

  const arrived: VideoUploadEvent[] = [];
  const uploads = uploader.eventStream.listen((event) => arrived.push(event));
  // The film is uploaded from its first place and from the one it was moved to. Both must give the
  // same vid, since that is built from the file's name: "a.webm" becomes "film-a".
  for (const film of [path, waiting![0]!]) {
    // Emptied so that the exact comparison below sees the events of this upload alone.
    arrived.length = 0;
    await uploader.callMethodWithParams("uploadVideo", { path: film, signature: "", userKey: "" });
    const vid = `film-${basename(path).replace(".webm", "")}`;
    await expect.poll(() => arrived).toEqual([{ event: "uploadDone", path: film, vid }]);
  }
  uploads.cancel();
  recorder.dispose();
}, 20_000);

test("an effect is there once it has been downloaded, which takes a network", async () => {
  const list = await effects.callMethodWithParams("getFilterList", {});
  const { id, path } = list!.data[0]!.effectList[0]!;
  const download = () => effects.callMethodWithParams("downloadEffect", { id });
  phone.network("none");
  // Without a network the command still resolves; the failure shows in `ret` and in the absent
  // file.
  expect(await download()).toMatchObject({ ret: 1 });
  expect(await files.exists(path)).toBe(false);
  phone.network("wifi");
  expect(await download()).toEqual({ ret: 0, path });
  expect(await files.exists(path)).toBe(true);

  // A string is no map, so the plugin must reject it rather than hand it on.
  phone.answer("com.edu.qz.mirelo/duet_effect_method", "getFilterList", "none");
  await expect(effects.callMethodWithParams("getFilterList", {})).rejects.toThrow(TypeError);
});
