import { expect, test } from "vitest";
import { Subtitle, SubtitleType } from "@/course/model/subtitle";

const json = {
  Chinese: "你好",
  English: "Hello",
  start: 1200,
  end: 2500,
  type: 1,
  countdown: 300,
  alternative_english: "Hi",
};

test("a line is written as it was read", () => {
  expect(Subtitle.fromJson(json).toJson()).toEqual(json);
});

test.each([undefined, -1, 3])("a line of the kind %s is of an unknown kind", (type) => {
  const line = Subtitle.fromJson({ English: "Hello", type });
  expect(line.type).toBe(SubtitleType.unknown);
  expect(line.toJson()).toMatchObject({ type: 0, countdown: 0 });
});

test("lines are equal as long as all they say is", () => {
  const line = Subtitle.fromJson(json);
  expect(line.equals(Subtitle.fromJson(json))).toBe(true);
  for (const key of Object.keys(json)) {
    const other = Subtitle.fromJson({ ...json, [key]: 2 });
    expect(line.equals(other), key).toBe(false);
  }
});
