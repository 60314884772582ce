import { expect, test } from "vitest";
import { LessonStatusType, LessonType } from "@/common/model/lesson_types";
import { Lesson } from "@/course/model/lesson";
import { VideoPosition } from "@/course/model/video";

const line = (English: string) => ({ English, Chinese: "", start: 0, end: 900, type: 1 });

const detail = {
  lesson_id: 1101,
  status: 1,
  next_lesson: " 17 ",
  lesson_data: {
    course_id: "11",
    lesson_root_id: "a",
    challenge_root_id: "z",
    lesson_videos: {
      a: { vid: "v1", subtitle: [line("Hello"), line("again")], good_branches: { "-1": ["c"] } },
      c: { vid: "v2", subtitle: [], good_branches: { "-1": null } },
      d: null,
      e: { vid: "v3", subtitle: [line("Hello")] },
      f: { vid: "v4", subtitle: [line("Bye")] },
    },
    challenge_videos: { z: { vid: "v9" } },
    text_videos: ["a", "b", "c", "d", "e", "f"],
  },
};

test("the sentences of a lesson are the first lines of its clips that have any", () => {
  const lesson = Lesson.fromMap(LessonType.classType, detail);
  const sentences = lesson.subtitleList;
  expect(sentences.map(({ english }) => english)).toEqual(["Hello", "Hello", "Bye"]);
  expect(lesson.videoKeyForSubtitle(sentences[1])).toBe("a");
  expect(lesson.videoKeyForSubtitle(sentences[2])).toBe("f");
  expect(lesson.videoKeyForSubtitle(lesson.videoForVideoKey("a")?.subtitles[1])).toBeUndefined();
  expect(lesson.videoForVideoKey("a")?.goodBranches).toEqual(new Map([["-1", ["c"]]]));
  expect(lesson.videoForVideoKey("c")?.goodBranches).toEqual(new Map([["-1", []]]));
});

test("a challenge has clips and a start of its own", () => {
  const { challengeType, duetChallengeType } = LessonType;
  for (const type of [challengeType, duetChallengeType]) {
    const { startVideoIndex, lessonVideos } = Lesson.fromMap(type, detail);
    expect([startVideoIndex, ...(lessonVideos?.keys() ?? [])]).toEqual(["z", "z"]);
  }
});

test.each([
  [" 17 ", "17"],
  [17, "17"],
  [-1, undefined],
  ["-1", undefined],
  [undefined, undefined],
])("the next lesson %o is %o", (next_lesson, expected) => {
  const lesson = Lesson.fromMap(LessonType.classType, { ...detail, next_lesson });
  expect(lesson.nextLessonId).toBe(expected);
});

test("a reply without the lesson itself leaves everything unset", () => {
  const lesson = Lesson.fromMap(LessonType.classType, { lesson_id: "1101", status: 1 });
  expect(lesson).toEqual(new Lesson());
  expect(lesson.subtitleList).toEqual([]);
});

test("a changed copy leaves the lesson as it is", () => {
  const lesson = Lesson.fromMap(LessonType.classType, detail);
  const finished = lesson.copyWith({ status: LessonStatusType.classFinished, name: undefined });
  expect(finished).toEqual(Object.assign(new Lesson(), lesson, { status: 2 }));
  expect(finished.isLandscapeMode).toBe(false);
  expect(lesson.status).toBe(LessonStatusType.classing);
});

test("a place in a clip that was never set is kept as the start of none", () => {
  const kept = new VideoPosition().toMap();
  expect(kept).toEqual({ video_id: "", begin_ms: 0, play_completed: false });
  expect(VideoPosition.fromMap(kept).toMap()).toEqual(kept);
});
