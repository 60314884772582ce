import type { ArgsOf, DataFrom } from "@/channels/service/route";
import { AccountState } from "@/common/manager/account_state";
import { AuditStatus, type Gender, secondsOfBirthday, User } from "@/common/model/user";
import { askFor, get, post } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { ReplyOrder } from "@/common/util/reply_order";
import { LocalSemaphore } from "@/common/util/semaphore";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "UserAccountManager";
export const accountLog = {
  info: (message: string) => void Alog.info(tag, message),
  error: (message: string) => void Alog.error(tag, message),
};

export const notSignedIn = "未登录";

export interface ProfileChanges {
  avatarUrl?: string;
  birthday?: Date;
  /** An edit of a profile; without it the profile is being completed. */
  forChange?: boolean;
  gender?: Gender;
  nickname?: string;
  /** The addresses of the album, without the avatar. */
  pictures?: string[];
  preferGender?: Gender;
  signature?: string;
}

interface ProfileRequest {
  fetchWhenUserNull?: boolean;
  firstLogin?: boolean;
  /** As for `askFor`. */
  mayGoOn?: () => boolean;
}

/** Keeps the learner's record in line with the service. */
export class AccountProfile extends AccountState {
  private readonly semaphore = new LocalSemaphore(1);
  // A reply to a request from an earlier session belongs to somebody who is gone.
  private sessions = 0;
  private readonly profileOrder = new ReplyOrder();
  /** A profile brings the balance along. */
  protected readonly moneyOrder = new ReplyOrder();
  private readonly banOrder = new ReplyOrder();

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
    const phone = await phoneStore();
    if (user) return phone.setString("user", JSON.stringify(user.toJson()));
    phone.remove("user");
    return true;
  }

  /** The service has just said so: a profile that was asked for before does not know of it. */
  async noteBan(feature: "all" | "video_chat", reason: string): Promise<void> {
    this.banOrder.outdate();
    await this.changeUser(this.session, (user) => {
      const blockedFeatures = { ...user?.blockedFeatures, [feature]: reason };
      return user?.copyWith({ blockedFeatures }) ?? null;
    });
  }

  /** Fetches the learner's record; answers a text to show where that fails. */
  async getUserProfile({
    fetchWhenUserNull = false,
    firstLogin = false,
    mayGoOn,
  }: ProfileRequest = {}): Promise<User | string> {
    if (!this.user && !firstLogin && !fetchWhenUserNull) {
      accountLog.error("用户未登录 无法获取用户信息");
      return notSignedIn;
    }
    const { session } = this;
    const isLatest = this.profileOrder.next();
    const hasLatestMoney = this.moneyOrder.next();
    const hasLatestBans = this.banOrder.next();
    const params = { type: firstLogin ? 1 : 0 };
    const fetched = await askFor(get, "/qz_user/v1/profile", readProfile, params, { mayGoOn });
    if (typeof fetched === "string") return fetched;
    accountLog.info("用户信息获取接口请求成功");
    const user = await this.changeUser(session, (current) => {
      if (!isLatest()) return current;
      const news = fetched.copyWith({
        ...(!hasLatestMoney() && knownMoney(current)),
        ...(!hasLatestBans() && { blockedFeatures: current?.blockedFeatures }),
      });
      return current?.copyWith(news) ?? news;
    });
    return user ?? notSignedIn;
  }

  /** Answers the record as it is then, or a text to show when the changes were not saved. */
  async updateUserProfile(changes: ProfileChanges): Promise<User | string> {
    if (!this.user) {
      accountLog.error("用户未登录 无法更新信息");
      return notSignedIn;
    }
    const { session } = this;
    const { avatarUrl, nickname, signature, pictures, birthday, gender, preferGender } = changes;
    const params: ArgsOf<"POST", "/qz_user/v1/update_profile"> = {
      avatar: avatarUrl,
      nickname,
      signature,
      pictures: pictures && textOf(pictures.map((url) => JSON.stringify(url))),
      birthday: birthday && secondsOfBirthday(birthday),
      gender,
      prefer_gender: preferGender,
      scene: changes.forChange ? 0 : 1,
    };
    const options = { headers: { "x-request-id": crypto.randomUUID() }, isRepeatable: true };
    const refusal = await askFor(post, "/qz_user/v1/update_profile", () => null, params, options);
    if (refusal !== null) {
      // They may have been saved all the same.
      const mayGoOn = () => !this.isOutdated(session);
      if (mayGoOn()) void this.getUserProfile({ mayGoOn });
      return refusal;
    }
    accountLog.info("用户信息修改成功");
    if (this.isOutdated(session)) return notSignedIn;
    this.profileOrder.outdate();
    const user = await this.getUserProfile();
    if (typeof user !== "string") return user;
    // They are saved, though the new record did not come.
    const saved = {
      avatar: avatarUrl,
      nickname,
      signature,
      pictures: pictures?.map((url) => ({ url, auditStatus: AuditStatus.init })),
      birthday,
      gender,
      preferGender,
    };
    const changed = await this.changeUser(session, (current) => current?.copyWith(saved) ?? null);
    return changed ?? notSignedIn;
  }
}

function readProfile({
  profile,
  ...others
}: DataFrom<"GET /qz_user/v1/profile">): User | undefined {
  return isMap(profile) ? User.fromJson({ ...profile, ...others }) : undefined;
}

const knownMoney = (user: User | null) => ({
  balance: user?.balance,
  scholarship: user?.scholarship,
  creditPoint: user?.creditPoint,
});
