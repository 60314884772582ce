import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { CourseDetail } from "@/common/model/course_detail";
import { LessonInteractType, LessonType } from "@/common/model/lesson_types";
import { setLearner } from "@/common/util/learner";
import { ClassController, type Film } from "@/course/manager/class_controller";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { Lesson } from "@/course/model/lesson";
import { RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { VideoPosition } from "@/course/model/video";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { SoundPlayer } from "@/toolkit/sound";
import { Timer } from "@/toolkit/timer";

const { excellent, bad, fail } = RecordSentenceLevel;
const { enhanced, feedback, videoPortrait } = LessonInteractType;

const events: { event: string; fields: Record<string, unknown> }[] = [];
// A phone that does nothing but note what the statistics are told.
window.nativeHost = {
  send: (message) => {
    if (message.type !== "call" || message.method !== "onEventV3") return;
    const { event, extJsonStr } = message.args as { event: string; extJsonStr: string };
    events.push({ event, fields: JSON.parse(extJsonStr) as Record<string, unknown> });
  },
  fill: () => () => {},
};
const recorder = RecorderPlugin.instance;
const turn = 5200;
const readingTime = 3000;

/** A film of ten seconds that only the clock moves. It tells its position every half second. */
class TestFilm implements Film {
  readonly duration = 10_000;
  position = 0;
  id = "";
  isResting = false;
  onProgress: Film["onProgress"] = () => {};
  onComplete = () => {};
  private last = performance.now();
  readonly clock = Timer.periodic(500, () => {
    if (!this.isMoving) return;
    this.onProgress(this.move());
    if (this.position === this.duration) this.onComplete();
  });

  private get isMoving(): boolean {
    return !this.isResting && this.position < this.duration;
  }

  play(id: string, start: number): void {
    this.move();
    this.id = id;
    this.position = start;
  }

  setResting(isResting: boolean): void {
    this.move();
    this.isResting = isResting;
  }

  lookAtPosition(): void {
    if (this.isMoving) this.onProgress(this.move());
  }

  private move(): number {
    const now = performance.now();
    if (this.isMoving) this.position = Math.min(this.position + now - this.last, this.duration);
    this.last = now;
    return this.position;
  }
}

let film: TestFilm;
let lesson: ClassController;
let mayPlay: boolean;
const ask = vi.fn<() => Promise<boolean>>(async () => mayPlay);

const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
/** What the recorder tells of the reading that was begun last. */
const tellScore = async (level: RecordSentenceLevel) => {
  const result: SpeechResult = { score: 50, level, badWords: [], audioId: "1" };
  vi.mocked(recorder.startSentenceRecording).mock.lastCall?.[0].onResult?.(result);
  await pass(0);
};

/** Two sentences, each read once its clip has come to it. */
function begin(
  interact_type: LessonInteractType,
  { status = 0, beginMs = 0, hasChallenge = false } = {},
): void {
  const clip = (vid: string, English: string, next: object) => ({
    vid,
    subtitle: [{ English, Chinese: "", start: turn, end: turn + 2000, countdown: 1000 }],
    follow_slice: { begin_ms: 1000 },
    good_branches: next,
    normal_branches: next,
    bad_branches: next,
  });
  const data = {
    lesson_id: "1",
    status,
    lesson_data: {
      interact_type,
      interact_type_challenge: hasChallenge ? 0 : 2,
      lesson_root_id: "a",
      lesson_videos: {
        a: clip("film a", "one", interact_type === videoPortrait ? {} : { "-1": ["b"] }),
        b: { ...clip("film b", "two", {}), feedback_video_ids_v2: { "3": ["answer"] } },
        answer: { vid: "film answer" },
      },
      text_videos: ["a", "b"],
    },
  };
  film = new TestFilm();
  const start = {
    enterFrom: "home",
    courseDetail: new CourseDetail(),
    lesson: Lesson.fromMap(LessonType.classType, data),
    position: VideoPosition.fromMap({ video_id: "a", begin_ms: beginMs }),
  };
  lesson = new ClassController(start, film, ask);
}

/** Until the learner's voice is being recorded; the signal is never heard to its end. */
async function reachRecording(): Promise<void> {
  await pass(turn + 50 + 300 + 2000);
  expect(recorder.startSentenceRecording).toHaveBeenCalledOnce();
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance", "Date"] });
  vi.spyOn(SoundPlayer.prototype, "play").mockResolvedValue();
  vi.spyOn(recorder, "startSentenceRecording").mockReturnValue();
  vi.spyOn(recorder, "endRecording").mockReturnValue();
  vi.spyOn(recorder, "cancelRecording").mockReturnValue();
  vi.spyOn(CourseManager.instance, "endClass").mockReturnValue();
  vi.spyOn(VideoPlayManager.instance, "autoPlayVideo").mockResolvedValue(true);
  mayPlay = true;
});

afterEach(() => {
  lesson.dispose();
  film.clock.cancel();
  vi.useRealTimers();
  vi.restoreAllMocks();
  ask.mockClear();
});

test("the learner's turn comes at once, though positions come every half second", async () => {
  begin(enhanced);
  await pass(turn + 49);
  expect(lesson.state.status).toBe("Classing");
  await pass(1);
  expect(lesson.state.status).toBe("FollowReading");
});

test("a reading is recorded without the signal's end, and ends without a score", async () => {
  begin(feedback);
  await reachRecording();
  await pass(readingTime - 1);
  expect(recorder.endRecording).not.toHaveBeenCalled();
  await pass(1);
  expect(recorder.endRecording).toHaveBeenCalledOnce();
  expect(lesson.state.turn).toBe("recording");
  await pass(1500);
  expect(lesson.state.turn).toBe("scoring");
  await pass(11_500);
  expect(lesson.state).toMatchObject({ status: "ScoreEnd", scoreResult: { level: fail } });
  expect(lesson.state.showsOptions).toBe(true);
});

test("a score stays until it could be read and its clip is over", async () => {
  begin(enhanced);
  await reachRecording();
  await pass(9900 - film.position);
  await tellScore(bad);
  await pass(1499);
  expect([film.position, film.id]).toEqual([10_000, "film a"]);
  await pass(1);
  expect([lesson.state.status, film.id]).toEqual(["Classing", "film b"]);
});

test("a score that comes after its clip stays for two seconds", async () => {
  begin(enhanced);
  await reachRecording();
  await pass(3000);
  expect(film.position).toBe(10_000);
  await tellScore(excellent);
  await pass(1999);
  expect(film.id).toBe("film a");
  await pass(1);
  expect(film.id).toBe("film b");
});

test("who leaves from her score sees it go with the page", async () => {
  begin(enhanced);
  await reachRecording();
  await tellScore(excellent);
  lesson.leave({ isClosing: true });
  await pass(0);
  expect(film.isResting).toBe(true);
  expect(lesson.state.showsPanel).toBe(true);
});

test("what is heard again stops before the learner's turn", async () => {
  begin(feedback);
  await reachRecording();
  await tellScore(bad);
  lesson.listenAgain();
  await pass(1000);
  expect(film.isResting).toBe(false);
  await pass(4000);
  expect(film.isResting).toBe(true);
  expect(film.position).toBeLessThan(turn);
  expect(lesson.state.showsOptions).toBe(true);
});

test("the last sentence is read also on a phone so busy that its film has ended meanwhile", async () => {
  begin(feedback, { hasChallenge: true });
  lesson.goToSentence(1);
  film.position = film.duration;
  film.onComplete();
  await pass(3000);
  expect(recorder.startSentenceRecording).toHaveBeenCalledOnce();
});

test("who goes on from a weak reading of the last sentence comes to the challenge", async () => {
  begin(feedback, { hasChallenge: true });
  lesson.goToSentence(1);
  const onChallenge = vi.fn<() => void>();
  lesson.onChallenge = onChallenge;
  await reachRecording();
  await tellScore(bad);
  expect(film.id).toBe("film answer");
  lesson.goOnAfterScore();
  await pass(15_000);
  expect(onChallenge).toHaveBeenCalledOnce();
});

test("who hears the last sentence again, and goes on, comes to the challenge", async () => {
  begin(feedback, { hasChallenge: true });
  const onChallenge = vi.fn<() => void>();
  lesson.onChallenge = onChallenge;
  for (const round of [1, 2]) {
    vi.mocked(recorder.startSentenceRecording).mockClear();
    lesson.goToSentence(1);
    await reachRecording();
    await tellScore(bad);
    lesson.listenAgain();
    await pass(6000);
    expect(film.isResting).toBe(true);
    lesson.goOnAfterScore();
    await pass(15_000);
    expect(onChallenge).toHaveBeenCalledTimes(round);
  }
});

test("a lesson whose last sentence is read once more ends once more", async () => {
  begin(feedback);
  for (let round = 0; round < 2; round++) {
    vi.mocked(recorder.startSentenceRecording).mockClear();
    lesson.goToSentence(1);
    expect(lesson.state.showsEnd).toBe(false);
    await reachRecording();
    await tellScore(bad);
    lesson.goOnAfterScore();
    await pass(15_000);
    expect(lesson.state.showsEnd).toBe(true);
  }
});

test.each([
  ["leads on once the learner is back", () => {}, 1],
  ["stays for who comes back to another sentence", () => lesson.goToSentence(0), 0],
])("a lesson that ends under something else %s", async (_, comeBack, count) => {
  begin(feedback, { hasChallenge: true });
  lesson.goToSentence(1);
  const onChallenge = vi.fn<() => void>();
  lesson.onChallenge = onChallenge;
  await reachRecording();
  await pass(3000);
  await tellScore(excellent);
  lesson.cover("popup", true);
  await pass(15_000);
  expect(onChallenge).not.toHaveBeenCalled();
  lesson.cover("popup", false);
  comeBack();
  await pass(1000);
  expect(onChallenge).toHaveBeenCalledTimes(count);
});

test("a clip that waits shows its own place, not that of the one before", async () => {
  begin(enhanced);
  await pass(3000);
  expect(lesson.progress.value.time).toBeGreaterThan(0);
  lesson.cover("route", true);
  lesson.goToSentence(1);
  await pass(0);
  expect(lesson.progress.value.time).toBe(0);
});

test("a lesson that ends with its learner's stay keeps her place for her", async () => {
  setLearner("anna");
  begin(videoPortrait);
  await pass(3000);
  setLearner("bella");
  lesson.dispose();
  await pass(0);
  const placeOf = async () => (await ClassProgressManager.instance.getLessonProgress("1"))?.beginMs;
  expect(await placeOf()).toBeUndefined();
  setLearner("anna");
  expect(await placeOf()).toBe(3000);
});

test("the film rests under everything, and goes on by itself unless it was paused", async () => {
  begin(enhanced);
  lesson.cover("route", true);
  lesson.onLifecycle("inactive");
  lesson.cover("route", false);
  await pass(0);
  expect(film.isResting).toBe(true);
  lesson.onLifecycle("resumed");
  await pass(0);
  expect(film.isResting).toBe(false);
  lesson.pause(true);
  await lesson.coverWhile("popup", () => pass(10));
  await pass(0);
  expect(film.isResting).toBe(true);
});

test("who leaves the app while reading has read badly, and hears nothing more", async () => {
  begin(feedback);
  await reachRecording();
  lesson.onLifecycle("inactive");
  await pass(10_000);
  expect(recorder.cancelRecording).toHaveBeenCalled();
  expect(lesson.state).toMatchObject({ status: "ScoreEnd", scoreResult: { score: 0, level: bad } });
  expect(film.isResting).toBe(true);
});

test("on mobile data the learner is asked, and again whenever she wants to go on", async () => {
  vi.mocked(VideoPlayManager.instance.autoPlayVideo).mockResolvedValue(false);
  mayPlay = false;
  begin(enhanced);
  await pass(500);
  expect(ask).toHaveBeenCalledOnce();
  expect(lesson.state).toMatchObject({ isPaused: true, isResting: true });
  mayPlay = true;
  lesson.pause(false);
  await pass(500);
  expect(ask).toHaveBeenCalledTimes(2);
  expect(film.isResting).toBe(false);
});

test("a film that has ended starts again, on mobile data only after a question", async () => {
  begin(videoPortrait, { status: 2, beginMs: 8000 });
  await pass(2500);
  expect(lesson.state.showsEnd).toBe(true);
  expect(CourseManager.instance.endClass).toHaveBeenCalledOnce();
  vi.mocked(VideoPlayManager.instance.autoPlayVideo).mockResolvedValue(false);
  await lesson.checkNetwork();
  expect(ask).not.toHaveBeenCalled();
  mayPlay = false;
  lesson.startAgain();
  await pass(1000);
  expect(ask).toHaveBeenCalledOnce();
  expect(film).toMatchObject({ position: 0, isResting: true });
});

test("the stay counts from opening the lesson, also when it was begun again", async () => {
  begin(videoPortrait, { beginMs: 9000 });
  await pass(3000);
  lesson.startAgain();
  await pass(2000);
  lesson.leave();
  const stay = events.findLast(({ event }) => event === "end_learn")?.fields;
  expect(stay).toMatchObject({ stay_time: 5000, is_complete: "no" });
});
