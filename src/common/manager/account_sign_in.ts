/*
 * Sends and checks codes, and signs the learner in and out. The host does the signing in, reached
 * over `accountChannel`, and this code brings the local record in line with it. Both ways to sign
 * in end in `completeSignIn`, which ends the earlier session, fetches the new profile and only
 * then sets `isLogin`. If the profile does not come, the host is asked to sign out again. Session
 * numbers taken before a wait show afterwards whether somebody else has signed in or out
 * meanwhile.
 */
import { accountChannel } from "@/channels/account";
import { AccountMoney } from "@/common/manager/account_money";
import { accountLog } from "@/common/manager/account_profile";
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
import { genderEnglishString } from "@/common/model/user";
import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { onQZEvent } from "@/common/util/applog";
import { ChatStatus, postOnlineStatus, sendOnlineStatus } from "@/common/util/chat_http_util";
import { badData } from "@/common/util/http_util";
import { phoneStore, protectStored } from "@/common/util/learner";
import { safeTextOf } from "@/common/util/mask_secrets";
import { NotificationCenter } from "@/common/util/notification_center";
import { isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { Timer, wait } from "@/toolkit/timer";

const { success, fail } = AccountOperationResult;
const codeNotSent = "验证码发送失败\n请重试";
const profileAttempts = 3;
const profilePause = 1000;
const farewellPatience = 2000;

const phoneNumber = "login_phone_num";
// Runs as the module loads, and so before `rememberPhone` can store anything under this key.
protectStored(phoneNumber);

interface LoginPhone {
  areaCode: string;
  phoneNum: string;
}

interface SendCodeArgs extends LoginPhone {
  /** A code to sign in with, not one that only confirms the number. */
  forLogin: boolean;
  enterFrom: string;
  isFirstTimeSendCode?: boolean;
  onShowVerifyView?: () => void;
}

/** Signs in, by a code or with the phone's own number, and out. */
export class AccountSignIn extends AccountMoney {
  async sendAuthCode(args: SendCodeArgs): Promise<AccountOperationResponse> {
    const { forLogin, areaCode, phoneNum, enterFrom, onShowVerifyView } = args;
    accountLog.info(`send auth code:${areaCode}`);
    const phone = { areaCode, phoneNum };
    const isFirstTimeSendCode = args.isFirstTimeSendCode ?? null;
    const reply = await (forLogin
      ? accountChannel.invoke("sendLoginAuthCode", { ...phone, isFirstTimeSendCode })
      : accountChannel.invoke("sendNormalAuthCode", phone));
    accountLog.info(`发送普通验证码结果 ${safeTextOf(reply)}`);
    const response = readOperationReply(reply);
    if (!response) {
      monitorLoginSendAuthCodeResult("failed");
      return { code: fail, errorMsg: codeNotSent };
    }
    // Refusals of other kinds end here as well; the caller tells them by `code`.
    if (!isRiskControl(response)) {
      monitorLoginSendAuthCodeResult(response.code === success ? "success" : "failed");
      return response;
    }
    monitorLoginSendAuthCodeResult("risk_guard");
    onShowVerifyView?.();
    // Unless the check is passed, the caller gets the risk-control answer itself.
    if (!(await passRiskControl(response, enterFrom))) return response;
    // Goes through the same steps again, so a second risk-control answer leads to another check.
    // `onShowVerifyView` is not handed on, so the caller is told of the first check only.
    return this.sendAuthCode({ forLogin, ...phone, enterFrom, isFirstTimeSendCode: false });
  }

  /**
   * Asks the host about the code and leaves the session and the record alone. An unreadable reply
   * becomes a failure of the same shape as the others.
   */
  async verifyNormalAuthCode(authCode: string): Promise<AccountOperationResponse> {
    const reply = await accountChannel.invoke("verifyNormalAuthCode", { authCode });
    accountLog.info(`普通验证码验证结果: ${safeTextOf(reply)}`);
    return (
      readOperationReply(reply) ?? {
        code: fail,
        errorMsg: codeNotSent,
        errorReason: "passport_error",
      }
    );
  }

  /**
   * On failure `errorReason` names the stage: `passport_error` when the host refuses or its reply
   * cannot be read, `risk_error` when the verification is not passed, and `profile_error` when the
   * host agreed but the learner's record did not come.
   */
  async loginWithAuthCode(
    areaCode: string,
    phoneNum: string,
    authCode: string,
    enterFrom: string,
  ): Promise<AccountOperationResponse> {
    const phone = { areaCode, phoneNum };
    const reply = await accountChannel.invoke("loginWithAuthCode", { ...phone, authCode });
    const response = readOperationReply(reply);
    if (!response) {
      monitorLoginSDKResult("failed", { error: badData });
      accountLog.error(`登录失败: ${safeTextOf(reply)}`);
      return { code: fail, errorMsg: badData, errorReason: "passport_error" };
    }
    if (response.code === success) {
      accountLog.info("passport 登录成功");
      monitorLoginSDKResult("success");
      // The host's yes is not enough: the sign-in counts only once the profile has been fetched.
      if (await this.completeSignIn(phone)) return response;
      return { code: fail, errorMsg: "出现错误，请重试", errorReason: "profile_error" };
    }
    if (!isRiskControl(response)) {
      monitorLoginSDKResult("failed", { error: "验证没通过" });
      return { ...response, errorReason: "passport_error" };
    }
    accountLog.info("passport 命中风控");
    monitorLoginSDKResult("risk_guard");
    if (!(await passRiskControl(response, enterFrom))) {
      return { ...response, errorReason: "risk_error" };
    }
    // The same code is tried again. There is no limit on the rounds, but each needs a verification
    // that was passed.
    return this.loginWithAuthCode(areaCode, phoneNum, authCode, enterFrom);
  }

  /** Signs in with the phone's own number. */
  async oneKeyLogin(): Promise<boolean> {
    const { session } = this;
    const reply: unknown = await accountChannel.invoke("oneKeyLogin");
    accountLog.info(`oneKeyLogin login ${safeTextOf(reply)}`);
    // Without a result there is nothing to judge by, so the call rejects, and neither a sign-out
    // nor a new session follows.
    if (!isMap(reply)) throw new TypeError("The host answered no result of the sign-in");
    if (reply.code !== 0) {
      // Somebody may have signed in by code meanwhile.
      if (!this.isOutdated(session)) await this.logout();
      return false;
    }
    accountLog.info("一键登录成功");
    monitorLoginSDKResult("success");
    // No number is known here, so `welcome` will remove the one remembered from an earlier sign-in
    // by code.
    return this.completeSignIn();
  }

  /**
   * Goes in a fixed order: the offline status, for which it waits 2000 ms at most, then the host,
   * then the local record. When the host does not agree, the session and the record stay as they
   * were.
   */
  async logout(): Promise<boolean> {
    const { session, isLogin } = this;
    // Later the service would not know whose friends to tell.
    if (isLogin) await Promise.race([sendOnlineStatus(ChatStatus.offline), wait(farewellPatience)]);
    let isDone = false;
    try {
      isDone = (await accountChannel.invoke("logout")) === true;
    } finally {
      // In `finally`, so that the online status comes back when the call throws, too.
      if (isLogin && !isDone) postOnlineStatus(ChatStatus.online);
    }
    if (!isDone) {
      accountLog.error("退出失败");
      return false;
    }
    accountLog.info("登出成功");
    // An answer that comes late must not sign out the next one.
    if (!this.isOutdated(session)) await this.endSession();
    return true;
  }

  /** Takes over the account that the host has signed in to. */
  private async completeSignIn(phone?: LoginPhone): Promise<boolean> {
    // Whoever was here before must not mix with the new one.
    const session = await this.endSession();
    // `endSession` answers the number of the session it begins, so the checks in `fetchNewUser`
    // compare with this sign-in and not with the learner before.
    const isSignedIn = await this.fetchNewUser(session);
    if (isSignedIn) await this.welcome(phone);
    // Fetched after a failed sign-in as well, and not waited for.
    void SettingManager.instance.fetchSetting();
    return isSignedIn;
  }

  /**
   * Asks for the profile up to three times. `firstLogin` is needed because `endSession` has just
   * removed the record, and without one `getUserProfile` would refuse to ask.
   */
  private async fetchNewUser(session: number): Promise<boolean> {
    for (let attempt = 1; ; attempt++) {
      const user = await this.getUserProfile({ firstLogin: true });
      // Another sign-in or sign-out has taken over. This one stops without `giveUpSignIn`, which
      // would sign the host out under the newer session.
      if (this.isOutdated(session)) return false;
      if (typeof user !== "string") {
        // `endSession` had set it to false, so it stays false while the attempts go on.
        this.isLogin = true;
        return true;
      }
      if (attempt === profileAttempts) {
        await this.giveUpSignIn(user);
        return false;
      }
      accountLog.info(`第${attempt}次获取用户信息失败:${user}`);
      // The pause grows: 1000 ms after the first failure and 2000 ms after the second; the third
      // ends the sign-in.
      await wait(attempt * profilePause);
      if (this.isOutdated(session)) return false;
    }
  }

  private async welcome(phone: LoginPhone | undefined): Promise<void> {
    accountLog.info("登录后用户信息获取成功");
    monitorLoginUserInfoResult("success");
    this.reportProfile();
    void this.getUserBoughtCourses();
    await rememberPhone(phone);
    // Started once the phone number has been dealt with and not waited for, so the sign-in can
    // answer about a second before the home page is told to refresh.
    Timer.once(1000, () => {
      NotificationCenter.instance.postNotificationWithName("refreshHomePage");
      void this.getUserBalance();
    });
  }

  /**
   * The host still has the account signed in though its record did not come, so it is asked to
   * sign out. If that throws, the error is only logged, and the caller still gets false instead of
   * a rejection.
   */
  private async giveUpSignIn(failure: string): Promise<void> {
    accountLog.error(`登录后用户信息获取失败:${failure} 登出`);
    monitorLoginUserInfoResult("failed", { error: failure });
    await this.logout().catch((error: unknown) => accountLog.error(`退出失败 ${textOf(error)}`));
  }

  /** Reports how complete the learner's profile is. */
  protected reportProfile(): void {
    const { user } = this;
    if (!user) return;
    const { pictures = [], signature, birthday, gender, preferGender } = user;
    // The avatar counts as a picture unless it is the default one: three in the album and an
    // avatar of one's own make 4, with the default avatar 3.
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
}

/** The one before can be somebody else's. */
async function rememberPhone(phone: LoginPhone | undefined): Promise<void> {
  const store = await phoneStore();
  // Area code and number are written or removed together, so that neither is left beside somebody
  // else's.
  if (phone) {
    await store.setString("login_area_code", phone.areaCode);
    await store.setString(phoneNumber, phone.phoneNum);
  } else {
    store.remove("login_area_code");
    store.remove(phoneNumber);
  }
}

/**
 * Both callers repeat their request to the host only when this gives a true answer.
 */
function passRiskControl({ errorCode }: AccountOperationResponse, enterFrom: string) {
  return SecGuardPlugin.instance.showVerificationViewWith({ errorCode, enterFrom });
}
