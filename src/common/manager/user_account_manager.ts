import { accountChannel, type AccountEvent, accountEvents } from "@/channels/account";
import { payEvents } from "@/channels/pay";
import { AccountMoney } from "@/common/manager/account_money";
import { accountLog } from "@/common/manager/account_profile";
import { currentAccount } from "@/common/manager/account_state";
import {
  monitorLoginSDKResult,
  monitorLoginSendAuthCodeResult,
  monitorLoginUserInfoResult,
} from "@/common/manager/gauntry_monitor_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import {
  type AccountOperationResponse,
  AccountOperationResult,
  isRiskControl,
  readOperationReply,
} from "@/common/model/account_operation_response";
import { iapPayStateOf } from "@/common/model/pay_result";
import { genderEnglishString, User } from "@/common/model/user";
import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { onQZEvent } from "@/common/util/applog";
import { maskSecrets } from "@/common/util/mask_secrets";
import { NotificationCenter } from "@/common/util/notification_center";
import { isMap } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const { success, fail } = AccountOperationResult;
const codeNotSent = "验证码发送失败\n请重试";
const profileAttempts = 3;

interface SendCodeArgs {
  /** A code to sign in with, not one that only confirms the number. */
  forLogin: boolean;
  areaCode: string;
  phoneNum: string;
  enterFrom: string;
  isFirstTimeSendCode?: boolean;
  onShowVerifyView?: () => void;
}

/** The learner's account: who is signed in, and all that changes it. */
export class UserAccountManager extends AccountMoney {
  private static existing: UserAccountManager | undefined;

  static get instance(): UserAccountManager {
    return (UserAccountManager.existing ??= new UserAccountManager());
  }

  private constructor() {
    super();
    currentAccount.state = this;
  }

  initUserAccount(): void {
    void Preferences.instance().then((preferences) => {
      this.paid = preferences.getBool("paid_user") ?? false;
    });
    void this.loadLoginStatus();
    if (platform.isIOS) {
      payEvents.stream.listen((state) => {
        if (iapPayStateOf(state) === "verified_in_background") void this.getUserProfile();
      });
    }
    accountEvents.stream.listen((event) => void this.onEvent(event));
  }

  private async loadLoginStatus(): Promise<void> {
    const { session } = this;
    try {
      const isLogin = await this.askHost();
      accountLog.info(`init login status ${isLogin}`);
      if (isLogin) await this.loadUser();
      if (!this.isOutdated(session)) this.isLogin = isLogin;
    } catch (error) {
      accountLog.error(`init login status error ${textOf(error)}`);
    } finally {
      this.loginStatusReady.complete();
    }
  }

  private async loadUser(): Promise<void> {
    const stored = await this.loadLocalUserInfo();
    if (stored) {
      await this.updateUser(stored, { store: false, triggerChange: false });
    } else {
      accountLog.error("本地用户信息不存在或错误 重新获取");
      await this.loadRemoteUserInfo();
    }
    void this.getUserProfile(() => this.reportProfile());
    void this.getUserBoughtCourses();
  }

  private async loadLocalUserInfo(): Promise<User | null> {
    const text = (await Preferences.instance()).getString("user");
    if (!text) return null;
    try {
      return User.fromJson(JSON.parse(text));
    } catch (error) {
      accountLog.error(`从本地获取用户信息失败 ${textOf(error)}`);
      return null;
    }
  }

  private loadRemoteUserInfo(): Promise<User | null> {
    return new Promise((resolve) => {
      const done = (user: User) => {
        accountLog.info("获取远程用户信息成功");
        resolve(user);
      };
      const failed = () => {
        accountLog.error("获取远程用户信息失败");
        resolve(null);
      };
      void this.getUserProfile(done, failed, { fetchWhenUserNull: true });
    });
  }

  private async askHost(): Promise<boolean> {
    return (await accountChannel.invoke("isLogin")) === true;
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
    if (!native) await this.endSession();
    else if (!this.user) await this.loadRemoteUserInfo();
    if (native && !this.isOutdated(session)) this.isLogin = true;
    return this.isLogin;
  }

  private async endSession(): Promise<void> {
    try {
      await this.updateUser(null, { triggerChange: false });
    } finally {
      this.isLogin = false;
    }
  }

  private async onEvent(event: AccountEvent | null): Promise<void> {
    if (!isMap(event) || event.method !== "session_expired_event" || event.args === false) return;
    await this.loginStatusReady.promise;
    await this.endSession();
    accountLog.info("session_expired");
  }

  /** Reports how complete the learner's profile is. */
  private reportProfile(): void {
    const { user } = this;
    if (!user) return;
    const { pictures = [], signature, birthday, gender, preferGender } = user;
    onQZEvent("profile_satiation", {
      extMap: {
        has_user_name: user.needNewNickname ? 0 : 1,
        user_picture: pictures.length + (user.isDefaultAvatar ? 0 : 1),
        signature: signature ? 1 : 0,
        birthday: birthday ? 1 : 0,
        gender: genderEnglishString(gender),
        preference: genderEnglishString(preferGender, { forPrefer: true }),
      },
    });
  }

  async sendAuthCode(args: SendCodeArgs): Promise<AccountOperationResponse> {
    const { forLogin, areaCode, phoneNum, enterFrom, onShowVerifyView } = args;
    accountLog.info(`send auth code:${areaCode}`);
    const phone = { areaCode, phoneNum };
    const isFirstTimeSendCode = args.isFirstTimeSendCode ?? null;
    const reply = await (forLogin
      ? accountChannel.invoke("sendLoginAuthCode", { ...phone, isFirstTimeSendCode })
      : accountChannel.invoke("sendNormalAuthCode", phone));
    accountLog.info(`发送普通验证码结果 ${maskSecrets(textOf(reply))}`);
    const response = readOperationReply(reply);
    if (!response) {
      monitorLoginSendAuthCodeResult("failed");
      return { code: fail, errorMsg: codeNotSent };
    }
    if (!isRiskControl(response)) {
      monitorLoginSendAuthCodeResult(response.code === success ? "success" : "failed");
      return response;
    }
    monitorLoginSendAuthCodeResult("risk_guard");
    onShowVerifyView?.();
    if (!(await this.passRiskControl(response, enterFrom))) return response;
    return this.sendAuthCode({ forLogin, ...phone, enterFrom, isFirstTimeSendCode: false });
  }

  private passRiskControl({ errorCode }: AccountOperationResponse, enterFrom: string) {
    return SecGuardPlugin.instance.showVerificationViewWith({ errorCode, enterFrom });
  }

  async verifyNormalAuthCode(authCode: string): Promise<AccountOperationResponse> {
    const reply = await accountChannel.invoke("verifyNormalAuthCode", { authCode });
    accountLog.info(`普通验证码验证结果: ${maskSecrets(textOf(reply))}`);
    return readOperationReply(reply) ?? { code: fail, errorMsg: codeNotSent };
  }

  async loginWithAuthCode(
    areaCode: string,
    phoneNum: string,
    authCode: string,
    enterFrom: string,
  ): Promise<AccountOperationResponse> {
    const reply = await accountChannel.invoke("loginWithAuthCode", {
      areaCode,
      phoneNum,
      authCode,
    });
    const response = readOperationReply(reply);
    if (!response) {
      monitorLoginSDKResult("failed", { error: "返回数据异常" });
      accountLog.error(`登录失败: ${maskSecrets(textOf(reply))}`);
      return { code: fail, errorMsg: "返回数据异常", errorReason: "passport_error" };
    }
    if (response.code === success) {
      accountLog.info("passport 登录成功");
      monitorLoginSDKResult("success");
      const isSignedIn = await this.completeSignIn({ areaCode, phoneNum });
      if (isSignedIn) return response;
      return { code: fail, errorMsg: "出现错误，请重试", errorReason: "profile_error" };
    }
    if (!isRiskControl(response)) {
      monitorLoginSDKResult("failed", { error: "验证没通过" });
      return { ...response, errorReason: "passport_error" };
    }
    accountLog.info("passport 命中风控");
    monitorLoginSDKResult("risk_guard");
    if (!(await this.passRiskControl(response, enterFrom))) {
      return { ...response, errorReason: "risk_error" };
    }
    return this.loginWithAuthCode(areaCode, phoneNum, authCode, enterFrom);
  }

  /** The masked number of the phone's own card, and its carrier. */
  async getPhoneInfo() {
    const info = await accountChannel.invoke("getPhoneInfo");
    accountLog.info(`oneKeyLogin getPhoneInfo ${maskSecrets(textOf(info))}`);
    return info;
  }

  /** Signs in with the phone's own number. */
  async oneKeyLogin(): Promise<boolean> {
    const reply: unknown = await accountChannel.invoke("oneKeyLogin");
    accountLog.info(`oneKeyLogin login ${maskSecrets(textOf(reply))}`);
    if (!isMap(reply)) throw new TypeError("The host answered no result of the sign-in");
    if (reply.code !== 0) {
      await this.logout();
      return false;
    }
    accountLog.info("一键登录成功");
    monitorLoginSDKResult("success");
    return this.completeSignIn();
  }

  /** Fetches the profile of the account that the host has signed in to. */
  private async completeSignIn(phone?: { areaCode: string; phoneNum: string }): Promise<boolean> {
    const { session } = this;
    let failure: string | undefined;
    for (let attempt = 1; attempt <= profileAttempts; attempt++) {
      failure = await this.fetchProfileOfSignIn();
      if (failure === undefined || this.isOutdated(session)) break;
      if (attempt < profileAttempts) accountLog.info(`第${attempt}次获取用户信息失败:${failure}`);
    }
    const isSignedIn = failure === undefined;
    if (isSignedIn) await this.welcome(phone);
    else if (!this.isOutdated(session)) await this.giveUpSignIn(failure ?? "");
    void SettingManager.instance.fetchSetting();
    return isSignedIn;
  }

  /** Answers why it failed. */
  private fetchProfileOfSignIn(): Promise<string | undefined> {
    return new Promise((resolve) => {
      const done = () => {
        this.isLogin = true;
        resolve(undefined);
      };
      void this.getUserProfile(done, resolve, { firstLogin: true });
    });
  }

  private async welcome(phone: { areaCode: string; phoneNum: string } | undefined): Promise<void> {
    accountLog.info("登录后用户信息获取成功");
    monitorLoginUserInfoResult("success");
    this.reportProfile();
    void this.getUserBoughtCourses();
    if (phone) {
      const preferences = await Preferences.instance();
      await preferences.setString("login_area_code", phone.areaCode);
      await preferences.setString("login_phone_num", phone.phoneNum);
    }
    setTimeout(() => {
      NotificationCenter.instance.postNotificationWithName("refreshHomePage");
      void this.getUserBalance();
    }, 1000);
  }

  private async giveUpSignIn(failure: string): Promise<void> {
    accountLog.error(`登录后用户信息获取失败:${failure} 登出`);
    monitorLoginUserInfoResult("failed", { error: failure });
    await this.logout().catch((error: unknown) => accountLog.error(`退出失败 ${textOf(error)}`));
  }

  async logout(): Promise<boolean> {
    if ((await accountChannel.invoke("logout")) !== true) {
      accountLog.error("退出失败");
      return false;
    }
    accountLog.info("登出成功");
    (await Preferences.instance()).remove("has_video_chat");
    await this.endSession();
    return true;
  }

  releaseLoginCallback(): void {
    if (platform.isAndroid) void accountChannel.invoke("releaseLoginCallback");
  }

  async getCurrentUserPhoneNum(): Promise<string> {
    return (await accountChannel.invoke("getUserPhoneNum")) ?? "";
  }

  /** The number of the last sign-in by code, else that of the host's account. */
  async getLastLoginPhoneNum(): Promise<string> {
    const stored = (await Preferences.instance()).getString("login_phone_num");
    return stored ?? this.getCurrentUserPhoneNum();
  }

  async getLastLoginAreaCode(): Promise<string> {
    return (await Preferences.instance()).getString("login_area_code") ?? "+86";
  }
}
