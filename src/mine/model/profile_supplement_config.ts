import type { User } from "@/common/model/user";

export type SupplementStep = "birthday" | "nickname" | "gender" | "photo";

/** What somebody who comes by a certain way is asked for. */
export interface ProfileSupplementConfig {
  /** In the order in which they are asked for. */
  readonly steps: readonly SupplementStep[];
  /** Asked for along with the others, but no reason to ask at all. */
  readonly optionalStep?: SupplementStep;
}

export const supplementConfigs = {
  none: { steps: [] },
  normal: { steps: ["nickname", "gender"] },
  videoChatPage: { steps: ["birthday", "nickname", "gender"], optionalStep: "gender" },
  videoChatMatch: { steps: ["birthday", "nickname", "gender"] },
  videoChatInviteLink: { steps: ["birthday", "nickname"] },
  videoChatBirthday: { steps: ["birthday"] },
  videoChatLikeDislike: { steps: ["birthday", "nickname", "gender", "photo"] },
  secondTimeVideoChat: { steps: ["birthday", "nickname"] },
} as const satisfies Record<string, ProfileSupplementConfig>;

/** Whether the learner's record lacks what a step asks for. */
export function lacks(user: User | null, step: SupplementStep): boolean {
  if (!user) return true;
  if (step === "birthday") return !user.birthday;
  if (step === "nickname") return user.needNewNickname;
  if (step === "gender") return user.needNewGender;
  return !user.completeProfile;
}

export function needSupplement(config: ProfileSupplementConfig, user: User): boolean {
  return config.steps.some((step) => step !== config.optionalStep && lacks(user, step));
}
