import { beforeEach, expect, test } from "vitest";
import { type DuetRecordEvent, duetRecordChannel } from "@/channels/duet_record";
import type { VideoUploadEvent } from "@/channels/video_upload";
import { DuetEffectPlugin } from "@/common/plugin/duet_effect_plugin";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { VideoUploadPlugin } from "@/common/plugin/video_upload_plugin";
import { files } from "@/toolkit/files";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const recorder = DuetRecordPlugin.instance;
const effects = DuetEffectPlugin.instance;
const uploader = VideoUploadPlugin.instance;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

test("whether the host films follows the commands, not their replies", async () => {
  phone.answer(duetRecordChannel.name, "startRecord", () => new Promise(() => {}));
  void recorder.callMethodWithParams("startRecord", {});
  expect(recorder.isRecording).toBe(true);
  phone.answer(duetRecordChannel.name, "stopRecord", () => {
    throw { code: "busy" };
  });
  const stopped = recorder.callMethodWithParams("stopRecord", {});
  expect(recorder.isRecording).toBe(false);
  await expect(stopped).rejects.toMatchObject({ code: "busy" });
});

test("a film of the learner can be previewed and uploaded", async () => {
  const events: DuetRecordEvent[] = [];
  const films = recorder.onEventStream.listen((event) => events.push(event));
  const happened = (name: string) =>
    expect.poll(() => events.map(({ event }) => event)).toContain(name);

  await recorder.callMethodWithParams("initDuetView", { videoPath: "", audioPath: "" });
  await recorder.callMethodWithParams("startRecord", {});
  await new Promise((resolve) => setTimeout(resolve, 500));
  await recorder.callMethodWithParams("stopRecord", {});
  await happened("recordDone");
  await recorder.callMethodWithParams("previewVideo", {});
  await happened("previewDone");
  films.cancel();

  await uploader.callMethodWithParams("moveVideo4Upload", { lessonId: "12" });
  const waiting = await uploader.callMethodWithParams("getVideosByLesson", { lessonId: "12" });
  const path = waiting?.at(-1) ?? "";
  expect((await files.readBytes(path)).length).toBeGreaterThan(1000);

  const progress: VideoUploadEvent[] = [];
  const uploads = uploader.eventStream.listen((event) => progress.push(event));
  await uploader.callMethodWithParams("uploadVideo", { path, signature: "", userKey: "" });
  await expect.poll(() => progress.at(-1)).toMatchObject({ event: "success", path });
  uploads.cancel();
  recorder.dispose();
});

test("an effect is there once it has been downloaded, which takes a network", async () => {
  const list = await effects.callMethodWithParams("getFilterList", {});
  const { id, path } = list!.data[0]!.effectList[0]!;
  const download = () => effects.callMethodWithParams("downloadEffect", { id });
  phone.network("none");
  expect(await download()).toMatchObject({ ret: 1 });
  expect(await files.exists(path)).toBe(false);
  phone.network("wifi");
  expect(await download()).toEqual({ ret: 0, path });
  expect(await files.exists(path)).toBe(true);

  phone.answer("com.edu.qz.mirelo/duet_effect_method", "getFilterList", "none");
  await expect(effects.callMethodWithParams("getFilterList", {})).rejects.toThrow(TypeError);
});
