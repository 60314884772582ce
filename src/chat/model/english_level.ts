import type { EnglishTitle } from "@/channels/service/rtc";
import { asBool, asInt, asText, isMap } from "@/toolkit/json";

/** A title that the learner earns by speaking. */
export class EnglishLevel {
  avgScore = 0;
  count = 0;
  descCard = "";
  keepLevelToast = "";
  level = 0;
  levelTitle = "";
  levelUpToast = "";
  needJudge = false;

  static fromJson(this: void, json: unknown): EnglishLevel {
    const level = new EnglishLevel();
    if (!isMap<EnglishTitle>(json)) return level;
    level.avgScore = asInt(json.avg_score) ?? 0;
    level.count = asInt(json.count) ?? 0;
    level.descCard = asText(json.desc_card) ?? "";
    level.keepLevelToast = asText(json.keep_level_toast) ?? "";
    level.level = asInt(json.level) ?? 0;
    level.levelTitle = asText(json.level_title) ?? "";
    level.levelUpToast = asText(json.level_up_toast) ?? "";
    level.needJudge = asBool(json.need_judge) ?? false;
    return level;
  }
}

export const localEnglishLevelList: readonly EnglishLevel[] = [
  { level: 1, levelTitle: "萌新", descCard: "闪聊数1以上" },
  { level: 2, levelTitle: "小白", descCard: "20个对话过关" },
  { level: 3, levelTitle: "进阶", descCard: "40个对话已掌握" },
  { level: 4, levelTitle: "优秀", descCard: "80个对话已掌握" },
  { level: 5, levelTitle: "高手", descCard: "160个对话已掌握" },
  { level: 6, levelTitle: "王者", descCard: "320个对话精通" },
].map((fields) => Object.assign(new EnglishLevel(), fields));
