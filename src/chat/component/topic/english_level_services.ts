import { OfLearner } from "@/common/util/learner";
import { Live } from "@/toolkit/live";

const level = new OfLearner(() => new Live(0));

/** A view that reads the level follows it. */
export const englishLevelState = {
  /** From 1 to 6; 0 until it is known. */
  get userEnglishLevel(): number {
    return level.value.value;
  },
  set userEnglishLevel(value: number) {
    level.value.value = value;
  },
};
