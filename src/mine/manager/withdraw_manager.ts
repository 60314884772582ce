import { Preferences } from "@/toolkit/preferences";

const dateKey = "withdraw_date";
const countKey = "withdraw_error_count";
const dailyLimit = 3;

/** Learners who fail too many checks in a day may not withdraw before the next one. */
export const WithdrawManager = {
  /** Counts a failed check of today, and answers whether the learner may try again. */
  async increaseVerifyErrorCountAndCheckIfCouldWithdraw(): Promise<boolean> {
    const preferences = await Preferences.instance();
    const date = preferences.getInt(dateKey);
    const isToday =
      date !== undefined && new Date(date).toDateString() === new Date().toDateString();
    if (!isToday) await preferences.setInt(dateKey, Date.now());
    const count = isToday ? (preferences.getInt(countKey) ?? 0) + 1 : 1;
    await preferences.setInt(countKey, count);
    return count < dailyLimit;
  },
};
