import { expect, test } from "vitest";
import { EnglishLevel } from "@/chat/model/english_level";

test("a level is read with what the service leaves out or sends wrongly at its default", () => {
  const json = { level: 3, level_title: "进阶", need_judge: true, count: null, desc_card: {} };
  expect(EnglishLevel.fromJson(json)).toEqual({
    avgScore: 0,
    count: 0,
    descCard: "",
    keepLevelToast: "",
    level: 3,
    levelTitle: "进阶",
    levelUpToast: "",
    needJudge: true,
  });
});
