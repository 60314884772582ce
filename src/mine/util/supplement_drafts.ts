import { birthdayOf, type Gender, secondsOfBirthday } from "@/common/model/user";
import { learnerStore, type Store } from "@/common/util/learner";
import { isInvalidNickname } from "@/common/util/tools";
import type { SupplementStep } from "@/mine/model/profile_supplement_config";
import { files } from "@/toolkit/files";

export interface SupplementAnswers {
  birthday?: Date;
  nickname?: string;
  gender?: Gender;
  preferGender?: Gender;
  /** The path of the picture. */
  photo?: string;
}

const keys = {
  birthday: "supplement_birthday",
  nickname: "supplement_nickname",
  gender: "supplement_gender",
  preferGender: "supplement_prefer_gender",
  photo: "supplement_avatar",
};

/** Keeps a learner's answers until they are sent, so that an interrupted supplement goes on. */
export class SupplementDrafts {
  private constructor(private readonly store: Store) {}

  static async open(): Promise<SupplementDrafts> {
    return new SupplementDrafts(await learnerStore());
  }

  /** The answers to `steps` that are still good. */
  async read(steps: readonly SupplementStep[]): Promise<SupplementAnswers> {
    const { store } = this;
    const answers: SupplementAnswers = {};
    if (steps.includes("birthday")) answers.birthday = birthdayOf(store.getInt(keys.birthday));
    if (steps.includes("nickname")) {
      const nickname = store.getString(keys.nickname);
      if (nickname && !isInvalidNickname(nickname)) answers.nickname = nickname;
    }
    if (steps.includes("gender")) {
      answers.gender = store.getInt(keys.gender);
      answers.preferGender = store.getInt(keys.preferGender);
    }
    if (steps.includes("photo")) {
      const photo = store.getString(keys.photo);
      if (photo && (await files.exists(photo))) answers.photo = photo;
    }
    return answers;
  }

  keep({ birthday, nickname, gender, preferGender, photo }: SupplementAnswers): void {
    const { store } = this;
    if (birthday) void store.setInt(keys.birthday, secondsOfBirthday(birthday));
    if (nickname !== undefined) void store.setString(keys.nickname, nickname);
    if (gender !== undefined) void store.setInt(keys.gender, gender);
    if (preferGender !== undefined) void store.setInt(keys.preferGender, preferGender);
    if (photo) void store.setString(keys.photo, photo);
  }

  /** For answers that have reached the service. */
  discard(): void {
    for (const key of Object.values(keys)) this.store.remove(key);
  }
}
