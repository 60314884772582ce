import { beforeEach, expect, test, vi } from "vitest";
import { CourseDetail } from "@/common/model/course_detail";
import { LessonInteractType, LessonType } from "@/common/model/lesson_types";
import { Lesson } from "@/course/model/lesson";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { VideoPosition } from "@/course/model/video";
import {
  ChangeSentenceIndexAction,
  FollowReadAction,
  FollowReadResultAction,
  ReadAgainAction,
  SeekToPlayVideoAction,
} from "@/course/redux/action/enhance_class_action";
import { enhanceClassReducer as reduce } from "@/course/redux/reduce/enhance_class_reducer";
import { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { Alog } from "@/packages/zr_alog/alog";

const { excellent, middle, bad, fail } = RecordSentenceLevel;
const { normal, enhancedExceptGood, feedback } = LessonInteractType;

const clip = (vid: string, English: string, more = {}) => ({
  vid,
  subtitle: [{ English, Chinese: "", start: 1000, end: 3000, countdown: 2000 }],
  follow_slice: { begin_ms: 300 },
  ...more,
});

function stateOf(interact_type: LessonInteractType, begin_ms = 0): EnhanceClassState {
  const lesson = Lesson.fromMap(LessonType.classType, {
    lesson_id: "1",
    status: 1,
    lesson_data: {
      interact_type,
      lesson_root_id: "a",
      lesson_videos: {
        a: clip("film a", "one", {
          good_branches: { "-1": ["b"] },
          bad_branches: { "-1": ["c"] },
          feedback_video_ids_v2: { "3": ["x", "y"] },
        }),
        b: clip("film b", "two"),
        c: clip("film c", "three"),
        x: { vid: "film x" },
        y: { vid: "film y" },
      },
      text_videos: ["a", "b", "c"],
    },
  });
  const position = VideoPosition.fromMap({ video_id: "a", begin_ms });
  const courseDetail = new CourseDetail();
  return EnhanceClassState.initial({ enterFrom: "home", courseDetail, lesson, position });
}

const reading = (level: RecordSentenceLevel) =>
  new FollowReadResultAction({ score: 50, level, badWords: [], english: "one", chinese: "" });

beforeEach(() => void vi.spyOn(Alog, "info").mockResolvedValue());

test.each([
  [normal, excellent, "ScoreEnd", "film b"],
  [normal, fail, "ScoreEnd", "film c"],
  [normal, middle, "ClassEnd", "film a"],
  [enhancedExceptGood, excellent, "ScoreEnd", "film b"],
  [enhancedExceptGood, bad, "ScoreEnd", "film a"],
  [feedback, excellent, "ScoreEnd", "film a"],
])("in a lesson of kind %i a reading of level %i leads to %s and %s", (kind, level, ...after) => {
  const { status, videoId } = reduce(stateOf(kind), reading(level));
  expect([status, videoId]).toEqual(after);
});

test("answers to bad readings take turns, and the place in the lesson stays", () => {
  const state = stateOf(feedback);
  const answers = [bad, fail, bad].map((level) => reduce(state, reading(level)));
  const [first, second, third] = answers.map(({ videoId }) => videoId);
  expect(new Set([first, second])).toEqual(new Set(["film x", "film y"]));
  expect(third).toBe(first);
  expect(answers[0]?.videoKey).toBe("a");
  expect(answers[0]?.isFeedbackVideoId(first)).toBe(true);
});

test("a sentence begins at the clip's start, or where it is spoken when it was chosen", () => {
  const state = stateOf(normal);
  const choose = (index: number, fromSentenceList: boolean) =>
    reduce(state, new ChangeSentenceIndexAction(index, fromSentenceList));
  expect(choose(2, false)).toMatchObject({ videoId: "film c", startPlayTime: 0, replay: true });
  expect(choose(1, true)).toMatchObject({ videoKey: "b", startPlayTime: 300, status: "Classing" });
  expect(choose(-1, false)).toBe(state);
  expect(choose(3, true)).toBe(state);
});

test("only what asks for it starts the film anew", () => {
  const sought = reduce(stateOf(normal), new SeekToPlayVideoAction(700));
  expect(sought).toMatchObject({ startPlayTime: 700, replay: true });
  const turn = reduce(sought, new FollowReadAction());
  expect(turn).toMatchObject({ status: "FollowReading", replay: false, followReadDuration: 4000 });
  const again = reduce(turn, new ReadAgainAction());
  expect(again).toMatchObject({ startPlayTime: 1000, replay: true });
});
