import {
  defaultAvatarUrl,
  defaultNickname,
  type User,
  userTypeString,
  UserType,
} from "@/common/model/user";
import { nobody, phoneStore, setLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";

/** Whether somebody is signed in, and who: what the whole app asks. */
export class AccountState {
  user: User | null = null;
  /** Of somebody who is not signed in as well. */
  balance: number | null = 0;
  /** Settled once it is known whether somebody is signed in. */
  readonly loginStatusReady = new Completer();

  protected readonly paid = new Live(false);
  private login = false;

  get isLogin(): boolean {
    return this.login;
  }

  set isLogin(isLogin: boolean) {
    if (isLogin === this.login) return;
    this.login = isLogin;
    this.noteLearner();
    NotificationCenter.instance.postNotificationWithName("loginStatusChange", { data: isLogin });
    // A sign-in settles what a start-up without an answer has left open.
    this.loginStatusReady.complete();
  }

  /** Before anybody hears of a change: what belongs to the learner goes with her. */
  protected noteLearner(): void {
    setLearner(this.user?.userId ?? (this.login ? undefined : nobody));
  }

  /** Whether this phone's learner has ever paid; it outlives a sign-out. */
  get paidUser(): boolean {
    return this.paid.value;
  }

  set paidUser(paid: boolean) {
    if (paid === this.paid.value) return;
    this.paid.value = paid;
    void phoneStore().then((store) => store.setBool("paid_user", paid));
  }

  get isPaid(): boolean {
    return this.isLogin ? (this.user?.paidUser ?? false) : this.paidUser;
  }

  get hasCourseTab(): boolean {
    const balance = this.isLogin ? this.user?.balance : this.balance;
    return this.isPaid || (balance ?? 0) > 0;
  }

  get curUserTypeString(): string {
    const type = this.user?.userType;
    return type === undefined ? "" : userTypeString(type);
  }

  get curUserCanWithdraw(): boolean {
    return this.user?.userType === UserType.special && !this.user.internal;
  }

  /** In yuan. */
  get curScholarshipWithUnit(): number {
    return (this.user?.scholarship ?? 0) / 100;
  }

  get isCurUserUnderage(): boolean {
    return this.user?.isUnderage ?? false;
  }

  getUserNickName(): string {
    const nickname = this.user?.nickname;
    return nickname?.trim() ? nickname : defaultNickname;
  }

  getUserAvatar(): string {
    const avatar = this.user?.avatar;
    return avatar?.trim() ? avatar : defaultAvatarUrl;
  }
}

/** The account for those whom the account manager itself calls. */
export const currentAccount: { state: AccountState } = { state: new AccountState() };
