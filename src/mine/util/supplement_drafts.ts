import type { Gender } from "@/common/model/user";
import { isInvalidNickname } from "@/common/util/tools";
import type { SupplementStep } from "@/mine/model/profile_supplement_config";
import { files } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";

export interface SupplementAnswers {
  birthday?: Date;
  nickname?: string;
  gender?: Gender;
  preferGender?: Gender;
  /** The path of the picture. */
  photo?: string;
}

const lastUser = "last_user";
const names = ["birthday_", "nickname_", "gender_", "prefer_gender_", "avatar_"];

/** Keeps the answers of a learner until they are sent, so that an interrupted supplement goes on. */
export class SupplementDrafts {
  private constructor(
    private readonly preferences: Preferences,
    private readonly userId: string,
  ) {}

  /** The drafts of whoever was here before are dropped. */
  static async open(userId: string): Promise<SupplementDrafts> {
    const preferences = await Preferences.instance();
    const last = preferences.getString(lastUser);
    if (last !== userId) {
      if (last) new SupplementDrafts(preferences, last).remove();
      void preferences.setString(lastUser, userId);
    }
    return new SupplementDrafts(preferences, userId);
  }

  /** The answers to `steps` that are still good. */
  async read(steps: readonly SupplementStep[]): Promise<SupplementAnswers> {
    const { preferences, userId } = this;
    const answers: SupplementAnswers = {};
    if (steps.includes("birthday")) {
      const birthday = preferences.getInt(`birthday_${userId}`);
      if (birthday !== undefined) answers.birthday = new Date(birthday);
    }
    if (steps.includes("nickname")) {
      const nickname = preferences.getString(`nickname_${userId}`);
      if (nickname && !isInvalidNickname(nickname)) answers.nickname = nickname;
    }
    if (steps.includes("gender")) {
      answers.gender = preferences.getInt(`gender_${userId}`);
      answers.preferGender = preferences.getInt(`prefer_gender_${userId}`);
    }
    if (steps.includes("photo")) {
      const photo = preferences.getString(`avatar_${userId}`);
      if (photo && (await files.exists(photo))) answers.photo = photo;
    }
    return answers;
  }

  keep({ birthday, nickname, gender, preferGender, photo }: SupplementAnswers): void {
    const { preferences, userId } = this;
    if (birthday) void preferences.setInt(`birthday_${userId}`, birthday.getTime());
    if (nickname !== undefined) void preferences.setString(`nickname_${userId}`, nickname);
    if (gender !== undefined) void preferences.setInt(`gender_${userId}`, gender);
    if (preferGender !== undefined) {
      void preferences.setInt(`prefer_gender_${userId}`, preferGender);
    }
    if (photo) void preferences.setString(`avatar_${userId}`, photo);
  }

  /** For answers that have reached the service. */
  discard(): void {
    this.preferences.remove(lastUser);
    this.remove();
  }

  private remove(): void {
    for (const name of names) this.preferences.remove(name + this.userId);
  }
}
