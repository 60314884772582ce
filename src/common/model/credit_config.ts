/*
 * Holds the rates and limits for points and decides whether the entrance to them is shown.
 * fromJson starts from the defaults in the fields and replaces those for which the service sends a
 * usable number, so it gives a complete config even for damaged JSON. creditEntranceOn then
 * combines the entrance state with the review mode and the current account.
 */
import type { PointsConfig } from "@/channels/service/rtc";
import { currentAccount } from "@/common/manager/account_state";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserType } from "@/common/model/user";
import { asInt, isMap } from "@/toolkit/json";

/**
 * The service sends these as numbers, and entranceStateOf clamps between the first and the last,
 * so open must stay first and close last.
 */
export enum EntranceState {
  open,
  onlySpecial,
  close,
}

/** What points are worth, and who gets to see them. */
export class CreditConfig {
  withdrawSwitch = false;
  /**
   * Closed until the service says otherwise.
   */
  entranceState = EntranceState.close;
  /** Of one point. */
  withdrawRatio = 1;
  scholarshipRatio = 2;
  withdrawThreshold = 80_000;
  increaseBonusPoint = 5;
  increaseBonusPointWithoutSubtitle = 10;

  static fromJson(this: void, json: unknown): CreditConfig {
    const config = new CreditConfig();
    if (!isMap<PointsConfig>(json)) return config;
    config.withdrawSwitch = json.withdraw_switch === 1;
    config.entranceState = entranceStateOf(json.entrance_switch);
    // With ?? a ratio of 0 that was really sent is kept; only a missing one leaves the default.
    config.withdrawRatio = asInt(json.withdraw_ratio) ?? config.withdrawRatio;
    config.scholarshipRatio = asInt(json.scholarship_ratio) ?? config.scholarshipRatio;
    config.withdrawThreshold = asInt(json.withdraw_threshold) ?? config.withdrawThreshold;
    config.increaseBonusPoint = asInt(json.increase_bonus_point) ?? config.increaseBonusPoint;
    config.increaseBonusPointWithoutSubtitle =
      asInt(json.increase_bonus_point_without_subtitle) ?? config.increaseBonusPointWithoutSubtitle;
    return config;
  }

  /**
   * Worked out anew at each reading, so it follows a login or logout. Review mode hides the
   * entrance whatever the state. onlySpecial needs a logged-in user of the special type; the other
   * states do not look at the account.
   */
  get creditEntranceOn(): boolean {
    if (SettingManager.instance.reviewModeEnabled) return false;
    if (this.entranceState !== EntranceState.onlySpecial) {
      return this.entranceState === EntranceState.open;
    }
    const { isLogin, user } = currentAccount.state;
    return isLogin && user?.userType === UserType.special;
  }
}

/**
 * Whole numbers outside the range go to the nearest end: 5 becomes close, -1 becomes open.
 * Anything else, such as "0" or 0.5, is close.
 */
function entranceStateOf(value: unknown): EntranceState {
  if (typeof value !== "number" || !Number.isInteger(value)) return EntranceState.close;
  return Math.min(Math.max(value, EntranceState.open), EntranceState.close);
}
