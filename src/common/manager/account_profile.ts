import { AccountState } from "@/common/manager/account_state";
import { type Gender, User } from "@/common/model/user";
import { badData, get, messageOf, post } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { LocalSemaphore } from "@/common/util/semaphore";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, type JsonMap } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const tag = "UserAccountManager";
export const accountLog = {
  info: (message: string) => void Alog.info(tag, message),
  error: (message: string) => void Alog.error(tag, message),
};

export const notSignedIn = "未登录";

type Failure = ((message: string) => void) | undefined;

export interface ProfileChanges {
  avatarUrl?: string;
  /** In seconds since the epoch. */
  birthday?: number;
  /** An edit of a profile; without it the profile is being completed. */
  forChange?: boolean;
  gender?: Gender;
  nickname?: string;
  /** The addresses of the album, without the avatar. */
  pictures?: string[];
  preferGender?: Gender;
  signature?: string;
}

/** Keeps the learner's record in line with the service. */
export class AccountProfile extends AccountState {
  private readonly semaphore = new LocalSemaphore(1);
  // A reply to a request from an earlier session belongs to somebody who is gone.
  private sessions = 0;

  /** What a later call of `isOutdated` is given. */
  protected get session(): number {
    return this.sessions;
  }

  protected isOutdated(session: number): boolean {
    return session !== this.sessions;
  }

  /** Takes the record away, then says that nobody is signed in. Answers the new session. */
  protected async endSession(): Promise<number> {
    const session = ++this.sessions;
    await this.semaphore.run(async () => {
      try {
        await this.replaceUser(null, { store: true, triggerChange: false });
      } finally {
        this.isLogin = false;
      }
    });
    return session;
  }

  /** The one way to replace the record. Answers whether it was stored. */
  async updateUser(
    user: User | null,
    { store = true, triggerChange = true } = {},
  ): Promise<boolean> {
    if (!user) this.sessions++;
    return this.semaphore.run(() => this.replaceUser(user, { store, triggerChange }));
  }

  /** Changes the record of the session; null when that has ended meanwhile. */
  protected async changeUser(
    session: number,
    change: (user: User | null) => User | null,
    { store = true, triggerChange = true } = {},
  ): Promise<User | null> {
    return this.semaphore.run(async () => {
      const user = this.isOutdated(session) ? null : change(this.user);
      if (!user) return null;
      const stored = this.replaceUser(user, { store, triggerChange });
      await stored.catch((error: unknown) => accountLog.error(`用户信息保存失败 ${textOf(error)}`));
      return this.isOutdated(session) ? null : user;
    });
  }

  private async replaceUser(
    user: User | null,
    { store, triggerChange }: { store: boolean; triggerChange: boolean },
  ): Promise<boolean> {
    const isSame = user ? user.equals(this.user) : this.user === null;
    this.user = user;
    this.noteLearner();
    this.balance = user?.balance ?? null;
    if (!isSame && triggerChange) {
      NotificationCenter.instance.postNotificationWithName("accountInfoChange", { data: user });
    }
    if (!store) return true;
    const preferences = await Preferences.instance();
    if (user) return preferences.setString("user", JSON.stringify(user.toJson()));
    preferences.remove("user");
    return true;
  }

  async getUserProfile(
    successCallback?: (user: User) => void,
    failureCallback?: Failure,
    { fetchWhenUserNull = false, firstLogin = false } = {},
  ): Promise<void> {
    if (!this.user && !firstLogin && !fetchWhenUserNull) {
      accountLog.error("用户未登录 无法获取用户信息");
      failureCallback?.(notSignedIn);
      return;
    }
    const { session } = this;
    const handle = ({ code, msg, data }: JsonMap) => {
      if (code !== 0) {
        accountLog.error(`用户信息获取接口返回数据错误 ${textOf(msg)}`);
        failureCallback?.(messageOf({ msg }));
        return;
      }
      accountLog.info("用户信息获取接口请求成功");
      if (!isMap(data) || !isMap(data.profile)) {
        accountLog.error("用户信息获取接口返回数据错误");
        failureCallback?.(badData);
        return;
      }
      const { profile, ...others } = data;
      const fetched = User.fromJson({ ...profile, ...others });
      void this.changeUser(session, (user) => user?.copyWith(fetched) ?? fetched).then((user) => {
        if (user) successCallback?.(user);
        else failureCallback?.(notSignedIn);
      });
    };
    const params = { type: firstLogin ? 1 : 0 };
    await get("/qz_user/v1/profile", handle, { params, errorCallback: failureCallback });
  }

  async updateUserProfile(
    successCallback: ((user: User) => void) | undefined,
    failureCallback: Failure,
    changes: ProfileChanges,
  ): Promise<void> {
    if (!this.user) {
      accountLog.error("用户未登录 无法更新信息");
      failureCallback?.(notSignedIn);
      return;
    }
    const { session } = this;
    const handle = ({ code, msg }: JsonMap) => {
      if (code !== 0) {
        accountLog.error(`用户信息修改失败 ${textOf(msg)}`);
        failureCallback?.(messageOf({ msg }));
        return;
      }
      accountLog.info("用户信息修改成功");
      if (this.isOutdated(session)) {
        failureCallback?.(notSignedIn);
        return;
      }
      void this.getUserProfile(successCallback, () => failureCallback?.("获取新用户数据失败"));
    };
    const params = {
      avatar: changes.avatarUrl,
      nickname: changes.nickname,
      signature: changes.signature,
      pictures: changes.pictures?.map((url) => JSON.stringify(url)),
      birthday: changes.birthday,
      gender: changes.gender,
      prefer_gender: changes.preferGender,
      scene: changes.forChange ? 0 : 1,
    };
    const path = "/qz_user/v1/update_profile";
    await post(path, handle, { params, errorCallback: failureCallback });
  }
}
