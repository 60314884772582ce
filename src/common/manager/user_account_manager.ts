/*
 * Keeps the account in one instance and brings it in line with the host at start, on request and
 * when a session expires. At start the host is asked first; if it has a session, the record comes
 * from the store or else from the service, isLogin turns true, and newer data follows without
 * being awaited. Since answers can arrive after another sign-in or sign-out, the start,
 * isLoginAsync and the expiry handler note the session beforehand and stop once isOutdated says
 * that it has passed.
 */
import { accountChannel, type AccountEvent, accountEvents } from "@/channels/account";
import { payEvents } from "@/channels/pay";
import { accountLog } from "@/common/manager/account_profile";
import { AccountSignIn } from "@/common/manager/account_sign_in";
import { currentAccount } from "@/common/manager/account_state";
import { iapPayStateOf } from "@/common/model/pay_result";
import { User } from "@/common/model/user";
import { phoneStore } from "@/common/util/learner";
import { safeTextOf } from "@/common/util/mask_secrets";
import { isMap, parseJson } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { within } from "@/toolkit/timer";

/**
 * Limits the wait for the host's login answer. Without it a silent host would keep
 * loginStatusReady open, and the handling of expired sessions waits for that.
 */
const hostPatience = 10_000;

/** The learner's account: who is signed in, and all that changes it. */
export class UserAccountManager extends AccountSignIn {
  private static existing: UserAccountManager | undefined;

  static get instance(): UserAccountManager {
    return (UserAccountManager.existing ??= new UserAccountManager());
  }

  /**
   * Number of the latest fetchMissingUser call; an earlier one that is still running compares its
   * own number with it and may not go on.
   */
  private missingUserRequests = 0;

  private constructor() {
    super();
    currentAccount.state = this;
  }

  /**
   * Call this once: the listeners are not cancelled here, so after a second call an event would be
   * handled twice.
   */
  initUserAccount(): void {
    void phoneStore().then((store) => (this.paid.value = store.getBool("paid_user") ?? false));
    void this.loadLoginStatus();
    if (platform.isIOS) {
      payEvents.stream.listen((state) => {
        if (iapPayStateOf(state) !== "verified_in_background") return;
        void this.getUserProfile();
        // The profile is asked for only once, and a guest has none.
        this.updateUserBalance();
      });
    }
    accountEvents.stream.listen((event) => void this.onEvent(event));
  }

  /** Who is signed in has no record when the first request for it has failed. */
  async fetchMissingUser(): Promise<void> {
    const request = ++this.missingUserRequests;
    const isMissing = () => this.isLogin && !this.user;
    if (!isMissing()) return;
    const mayGoOn = () => isMissing() && request === this.missingUserRequests;
    const user = await this.getUserProfile({ fetchWhenUserNull: true, mayGoOn });
    // A string is the text of a failure, not a record.
    if (typeof user === "string") return;
    this.reportProfile();
    void this.getUserBoughtCourses();
  }

  private async loadLoginStatus(): Promise<void> {
    const { session } = this;
    try {
      const isLogin = await this.askHost();
      accountLog.info(`init login status ${isLogin}`);
      if (!isLogin || this.isOutdated(session)) return;
      await this.loadUser(session);
      if (this.isOutdated(session)) return;
      void this.getUserProfile().then((user) => typeof user !== "string" && this.reportProfile());
      void this.getUserBoughtCourses();
      // Set after loadUser, so that whoever sees the sign-in normally finds a record with it. If
      // none could be had, the call below tries again.
      this.isLogin = true;
      void this.fetchMissingUser();
    } catch (error) {
      accountLog.error(`init login status error ${textOf(error)}`);
    } finally {
      // Runs after a failure or an early return too, so that those who wait for the status are
      // released in any case.
      this.noteLearner();
      this.loginStatusReady.complete();
    }
  }

  private async loadUser(session: number): Promise<void> {
    const stored = await this.loadLocalUserInfo();
    if (stored) {
      // The record has just come from the store, so it is neither written back nor announced. A
      // record that has arrived in the meantime wins over it.
      const options = { store: false, triggerChange: false };
      await this.changeUser(session, (user) => user ?? stored, options);
    } else {
      accountLog.error("本地用户信息不存在或错误 重新获取");
      await this.loadRemoteUserInfo();
    }
  }

  /**
   * Gives null for a missing, empty or unreadable record, and the caller then asks the service
   * instead.
   */
  private async loadLocalUserInfo(): Promise<User | null> {
    const text = (await phoneStore()).getString("user");
    if (!text) return null;
    try {
      return User.fromJson(parseJson(text)) ?? null;
    } catch (error) {
      accountLog.error(`从本地获取用户信息失败 ${textOf(error)}`);
      return null;
    }
  }

  private async loadRemoteUserInfo(): Promise<void> {
    await this.getUserProfile({ fetchWhenUserNull: true });
  }

  private async askHost(): Promise<boolean> {
    // An answer other than true, such as null, counts as signed out.
    return (await within(hostPatience, accountChannel.invoke("isLogin"))) === true;
  }

  /** The host's answer, after this side has been brought in line with it. */
  async isLoginAsync(): Promise<boolean> {
    const { isLogin: local, session } = this;
    const native = await this.askHost();
    // An answer from before a sign-in or sign-out says nothing about now.
    if (native === this.isLogin || local !== this.isLogin || this.isOutdated(session)) {
      return this.isLogin;
    }
    accountLog.info(`login status differs: local = ${local} native = ${native}`);
    if (!native) {
      await this.endSession();
      return this.isLogin;
    }
    if (!this.user) await this.loadRemoteUserInfo();
    // Loading the record may have taken a while, so the session is compared once more before the
    // host's yes is adopted.
    if (!this.isOutdated(session)) this.isLogin = true;
    void this.fetchMissingUser();
    return this.isLogin;
  }

  private async onEvent(event: AccountEvent | null): Promise<void> {
    // Only an explicit false in args is ignored; an event without args counts.
    if (!isMap(event) || event.method !== "session_expired_event" || event.args === false) return;
    const { session } = this;
    await this.loginStatusReady.promise;
    // Who has signed in meanwhile has a session of their own.
    if (this.isOutdated(session)) return;
    await this.endSession();
    accountLog.info("session_expired");
  }

  /** The masked number of the phone's own card, and its carrier. */
  async getPhoneInfo() {
    const info = await accountChannel.invoke("getPhoneInfo");
    accountLog.info(`oneKeyLogin getPhoneInfo ${safeTextOf(info)}`);
    return info;
  }

  releaseLoginCallback(): void {
    if (platform.isAndroid) void accountChannel.invoke("releaseLoginCallback");
  }

  async getCurrentUserPhoneNum(): Promise<string> {
    return (await accountChannel.invoke("getUserPhoneNum")) ?? "";
  }

  /** The number of the last sign-in by code, else that of the host's account. */
  async getLastLoginPhoneNum(): Promise<string> {
    const stored = (await phoneStore()).getString("login_phone_num");
    return stored ?? this.getCurrentUserPhoneNum();
  }

  async getLastLoginAreaCode(): Promise<string> {
    return (await phoneStore()).getString("login_area_code") ?? "+86";
  }
}
