import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { recorderChannel, recorderEvents } from "@/channels/recorder";
import { LessonType } from "@/common/model/lesson_types";
import { recorderState } from "@/common/util/upper_services";
import { RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { Subtitle } from "@/course/model/subtitle";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const route = "POST /qz_course/v1/audio";
let phone: Phone;
let recorder: RecorderPlugin;

const slices = () =>
  phone.requests
    .filter(({ path }) => path === "/qz_course/v1/audio")
    .map(({ body }) => body as Record<string, string>);
const speak = (length = 3) =>
  phone.emit(recorderEvents, { method: "audioDataGenerated", data: new Uint8Array(length) });
const scored = (score: number, more = {}) => ({
  body: { code: 0, data: { audio_id: "a1", score, level: 2, bad_words: [score], ...more } },
});

function read() {
  const onResult = vi.fn<(result: SpeechResult) => void>();
  const onFailure = vi.fn<(error: Error) => void>();
  recorder.startVideoChatRecording({
    sentence: "Good morning",
    sentenceIndex: 4,
    topicId: "7",
    gameId: "g",
    onResult,
    onFailure,
  });
  return { onResult, onFailure };
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  for (const method of ["startRecording", "endRecording"]) {
    phone.answer(recorderChannel.name, method, null);
  }
  recorder = RecorderPlugin.instance;
  recorder.cancelRecording();
});

test("audio is scored while it is spoken, and the best score counts", async () => {
  const scores = [40, 65, 50];
  phone.respond(route, () => scored(scores.shift() ?? 0, { level: scores.length === 1 ? 1 : 3 }));
  const { onResult } = read();
  speak();
  speak();
  await expect.poll(() => slices().length).toBe(2);
  recorder.endRecording();
  speak(5);
  await expect
    .poll(() => onResult.mock.calls)
    .toEqual([
      [{ score: 65, level: RecordSentenceLevel.excellent, badWords: [50], audioId: "a1" }],
    ]);
  expect(slices()).toMatchObject([
    { sequence: "1", sentence: "Good morning", type: "2", game_id: "g", topic_id: "7" },
    { sequence: "2", audio_id: "a1", sentence_index: "4", compress_type: "opus" },
    { sequence: "3", audio_id: "a1", length: "5", end: "1" },
  ]);
  expect(slices()[1]).not.toHaveProperty("sentence");
});

test("what was spoken before the first reply is sent after it, also when the reading is over", async () => {
  const first = new Completer<ScriptedReply>();
  let count = 0;
  phone.respond(route, () => (++count === 1 ? first.promise : scored(80)));
  const { onResult } = read();
  speak();
  speak();
  speak();
  await expect.poll(() => count).toBe(1);
  recorder.endRecording();
  await wait(1200);
  expect(count).toBe(1);
  first.complete(scored(30));
  await expect.poll(() => onResult.mock.calls[0]?.[0].score).toBe(80);
  expect(slices().map(({ sequence, end }) => [sequence, end])).toEqual([
    ["1", undefined],
    ["2", undefined],
    ["3", "1"],
  ]);
});

test("a score that a slow network brings late counts, and one that it never brings is no 0", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const holds: Completer[] = [];
  phone.respond(route, async () => {
    const hold = new Completer();
    holds.push(hold);
    await hold.promise;
    return scored(holds.length === 1 ? 30 : 80, { level: holds.length === 1 ? 3 : 1 });
  });
  const readSlowly = async () => {
    holds.length = 0;
    const reading = read();
    speak();
    speak();
    recorder.endRecording();
    await expect.poll(() => holds.length).toBe(1);
    await vi.advanceTimersByTimeAsync(4000);
    holds[0]?.complete();
    await expect.poll(() => holds.length).toBe(2);
    await vi.advanceTimersByTimeAsync(4000);
    return reading;
  };
  const { onResult } = await readSlowly();
  expect(onResult).not.toHaveBeenCalled();
  holds[1]?.complete();
  await expect.poll(() => onResult.mock.calls[0]?.[0].score).toBe(80);

  const lost = await readSlowly();
  await vi.advanceTimersByTimeAsync(5000);
  expect(lost.onFailure).toHaveBeenCalledOnce();
  expect(lost.onResult).not.toHaveBeenCalled();
});

test("an empty slice tells the end when no audio follows it", async () => {
  phone.respond(route, () => scored(70));
  const { onResult } = read();
  speak();
  await expect.poll(() => slices().length).toBe(1);
  recorder.endRecording();
  await expect.poll(() => onResult.mock.calls.length).toBe(1);
  expect(slices()[1]).toMatchObject({ sequence: "2", length: "0", end: "1" });
});

test("the last words count, however late the phone hands them over", async () => {
  const handedOver = new Completer();
  phone.answer(recorderChannel.name, "endRecording", () => handedOver.promise);
  const first = new Completer<ScriptedReply>();
  phone.respond(route, ({ body }) =>
    (body as { sequence: string }).sequence === "1" ? first.promise : scored(90),
  );
  const { onResult } = read();
  speak();
  speak();
  speak();
  await expect.poll(() => slices().length).toBe(1);
  recorder.endRecording();
  first.complete(scored(30));
  await expect.poll(() => slices().length).toBe(2);
  phone.emit(recorderEvents, { method: "audioDataGenerated", data: [7, 8] });
  handedOver.complete();
  await expect.poll(() => onResult.mock.calls[0]?.[0].score).toBe(90);
  expect(slices().map(({ sequence, length, end }) => [sequence, length, end])).toEqual([
    ["1", "3", undefined],
    ["2", "3", undefined],
    ["3", "3", undefined],
    ["4", "2", "1"],
  ]);
});

test("a recorder that does not start says so at once and lets the next reading begin", async () => {
  phone.answer(recorderChannel.name, "startRecording", () => Promise.reject(new Error("busy")));
  const failed = read();
  await expect.poll(() => failed.onFailure.mock.calls[0]?.[0].message).toBe("busy");
  expect(failed.onResult).not.toHaveBeenCalled();
  expect(recorder.isRecording).toBe(false);

  const cancelled = read();
  recorder.cancelRecording();
  phone.answer(recorderChannel.name, "startRecording", null);
  const next = read();
  await expect.poll(() => recorderState.recordCompleter).toBeDefined();
  expect(recorder.isRecording).toBe(true);
  expect([cancelled.onFailure, next.onFailure].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test("the last slice still tells the end when it has to be sent again", async () => {
  phone.respond(route, ({ body }) => {
    const isFirstEnd = (body as { end?: string }).end && slices().length === 2;
    return isFirstEnd ? { body: { code: 5 } } : scored(70, { level: 7 });
  });
  const { onResult } = read();
  speak();
  await expect.poll(() => slices().length).toBe(1);
  recorder.endRecording();
  speak();
  await expect.poll(() => onResult.mock.calls[0]?.[0].level).toBe(RecordSentenceLevel.fail);
  expect(slices().map(({ sequence, end }) => [sequence, end])).toEqual([
    ["1", undefined],
    ["2", "1"],
    ["2", "1"],
  ]);
});

test("a first slice that is refused four times ends the recording with the service's words", async () => {
  phone.respond(route, { body: { code: "0", msg: "听不清" } });
  const { onResult, onFailure } = read();
  speak();
  await expect.poll(() => onFailure.mock.calls[0]?.[0].message).toBe("听不清");
  expect(slices()).toHaveLength(4);
  expect(recorder.isRecording).toBe(false);
  expect(onResult).not.toHaveBeenCalled();
});

test("silence is a result, a cancelled reading is none, and only one runs at a time", async () => {
  const silent = read();
  const refused = read();
  await expect.poll(() => recorderState.recordCompleter).toBeDefined();
  phone.emit(recorderEvents, { method: "endRecordingAfterSilence" });
  recorder.endRecording();
  expect(recorderState.recordCompleter).toBeUndefined();
  await expect
    .poll(() => silent.onResult.mock.calls)
    .toEqual([
      [{ score: 0, level: RecordSentenceLevel.noVoice, badWords: undefined, audioId: undefined }],
    ]);

  const cancelled = read();
  speak();
  recorder.cancelRecording();
  await wait(100);
  expect(cancelled.onResult).not.toHaveBeenCalled();
  expect(refused.onResult).not.toHaveBeenCalled();
});

test("who has read before the microphone was on was not silent", async () => {
  const slow = new Completer();
  phone.answer(recorderChannel.name, "startRecording", () => slow.promise);
  const { onResult, onFailure } = read();
  recorder.endRecording();
  slow.complete();
  await expect.poll(() => onFailure.mock.calls).toHaveLength(1);
  expect(onResult).not.toHaveBeenCalled();
});

test("a reading into the microphone is scored", async () => {
  await phone.reset();
  phone.answer("platform", "permissionStatus", "granted");
  const subtitle = Subtitle.fromJson({ English: "Hi", alternative_english: "Hello" });
  const result = new Promise<{ score: number; audioId?: string }>((onResult, onFailure) =>
    recorder.startSentenceRecording({
      lessonId: "1",
      lessonType: LessonType.challengeType,
      videoId: "2",
      subtitle,
      onResult,
      onFailure,
    }),
  );
  await expect.poll(() => slices().length).toBeGreaterThan(1);
  recorder.endRecording();
  expect((await result).score).toBeGreaterThan(50);
  expect(slices()[0]).toMatchObject({ type: "1", lesson_id: "1", alternative_english: "Hello" });
  expect(await recorder.saveCurrentAudio2File()).toMatch(/webm$/);
});
